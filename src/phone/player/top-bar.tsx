import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '@/foundation';
import { type Palette, usePalette, usePaletteStyles } from '@/kit';
import type { Showing } from '@/player/engine/showing.types';
import { PLAYER_COPY } from './copy';
import { MediaRoundButton } from './media-round-button';
import { TitleBlock } from './title-block';

const makeStyles = ({ spacing }: Palette) =>
  StyleSheet.create({
    bar: {
      position: 'absolute',
      top: 0,
      left: 0,
      right: 0,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
    },
  });

/** The title, between the way out and the keys that `children` are. */
export function TopBar({ showing, onClose, children }: { showing: Showing; onClose: () => void; children: ReactNode }) {
  const t = useTexts();
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { top, left, right } = useSafeAreaInsets();
  return (
    <View
      pointerEvents="box-none"
      style={[
        styles.bar,
        { paddingTop: top + spacing(2), paddingLeft: left + spacing(4), paddingRight: right + spacing(4) },
      ]}
    >
      <MediaRoundButton icon="chevron-left" label={t(PLAYER_COPY.back)} onPress={onClose} />
      <TitleBlock showing={showing} />
      {children}
    </View>
  );
}
