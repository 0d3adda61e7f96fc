import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type FocusNode, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { MULTIVIEW_WORDS } from '../copy';
import { ADD_TILE } from './page-rules';
import { ADD_BAR_H, SIDE } from './tv-layout';

interface MultiviewAddBarProps {
  top: number;
  count: number;
  cap: number;
  /** Other devices show more at once. */
  lowered: boolean;
  lands: boolean;
  nodeRef: (id: string, node: FocusNode | null) => void;
  onFocus: (id: string) => void;
  onBlur: (id: string) => void;
  onPress: () => void;
}

/** The way to one more channel. */
export const MultiviewAddBar = memo(function MultiviewAddBar(props: MultiviewAddBarProps) {
  const { top, count, cap, lowered, lands, nodeRef, onFocus, onBlur, onPress } = props;
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const full = lowered && count >= cap;
  return (
    <Focusable
      ref={(node) => nodeRef(ADD_TILE, node)}
      ring="border"
      hasTVPreferredFocus={lands}
      onFocus={() => onFocus(ADD_TILE)}
      onBlur={() => onBlur(ADD_TILE)}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={t(MULTIVIEW_WORDS.addStation)}
      style={[styles.bar, { top }]}
      focusedStyle={styles.lit}
    >
      <Icon name="plus" size={28} color={colors.textPrimary} />
      <View>
        <StyledText variant="heading">{t(MULTIVIEW_WORDS.addStation)}</StyledText>
        <StyledText variant="caption" muted>
          {full ? t(MULTIVIEW_WORDS.capNote, { count: cap }) : t(MULTIVIEW_WORDS.count, { count, cap })}
        </StyledText>
      </View>
    </Focusable>
  );
});

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    bar: {
      position: 'absolute',
      left: SIDE,
      right: SIDE,
      height: ADD_BAR_H,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing(4),
      borderRadius: radius.soft,
      backgroundColor: colors.surface,
    },
    lit: { backgroundColor: colors.surfaceVariant },
  });
