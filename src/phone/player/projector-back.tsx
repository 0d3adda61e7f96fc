import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '@/foundation';
import { usePalette } from '@/kit';
import { PLAYER_COPY } from './copy';
import { MediaRoundButton } from './media-round-button';

const styles = StyleSheet.create({ corner: { position: 'absolute' } });

/** The way out where a player has no controls yet. */
export function ProjectorBack({ onClose }: { onClose: () => void }) {
  const t = useTexts();
  const { spacing } = usePalette();
  const { top, left } = useSafeAreaInsets();
  return (
    <View style={[styles.corner, { top: top + spacing(2), left: left + spacing(4) }]}>
      <MediaRoundButton icon="chevron-left" label={t(PLAYER_COPY.back)} onPress={onClose} />
    </View>
  );
}
