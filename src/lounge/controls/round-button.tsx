import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Focusable, pressUnlessDisabled } from '@/kit/controls/focusable';
import { useLit } from '@/kit/controls/lit';
import type { IconName } from '@/kit/icons/glyphs';
import { Icon } from '@/kit/icons/icon';
import { tintWithAlpha } from '@/kit/palette/brand-colors';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';

/** The diameter of the disc. */
export const LOUNGE_ROUND_SIZE = 96;

export interface LoungeRoundButtonProps {
  ref?: Ref<FocusNode>;
  icon: IconName;
  label: string;
  accessibilityLabel?: string;
  on?: boolean;
  checked?: boolean;
  tint?: string;
  disabled?: boolean;
  hasTVPreferredFocus?: boolean;
  onPress?: () => void;
  onFocusChange?: (focused: boolean) => void;
}

/** A round button for controls over full-screen pictures. */
export function LoungeRoundButton({
  ref,
  icon,
  label,
  accessibilityLabel = label,
  on = false,
  checked,
  tint,
  disabled = false,
  hasTVPreferredFocus,
  onPress,
  onFocusChange,
}: LoungeRoundButtonProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit(
    () => onFocusChange?.(true),
    () => onFocusChange?.(false),
  );
  const ink = lit ? colors.onPrimary : on ? colors.accentInk : (tint ?? colors.textPrimary);
  return (
    <View style={styles.column}>
      <Focusable
        ref={ref}
        ring={false}
        hasTVPreferredFocus={hasTVPreferredFocus}
        {...follow}
        onPress={pressUnlessDisabled(disabled, onPress)}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={checked === undefined ? { disabled } : { disabled, checked }}
        style={styles.disc}
        focusedStyle={styles.discFocused}
      >
        <Icon name={icon} size={40} color={ink} />
      </Focusable>
      <StyledText variant="caption" numberOfLines={1} style={lit ? styles.labelFocused : styles.label}>
        {label}
      </StyledText>
    </View>
  );
}

function makeStyles({ colors, spacing, radius }: Palette) {
  return StyleSheet.create({
    column: { width: LOUNGE_ROUND_SIZE + spacing(10), alignItems: 'center', gap: spacing(2) },
    disc: {
      width: LOUNGE_ROUND_SIZE,
      height: LOUNGE_ROUND_SIZE,
      borderRadius: radius.round,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: tintWithAlpha(colors.onMedia, 0.16),
    },
    discFocused: { backgroundColor: colors.focus, transform: [{ scale: 1.08 }] },
    label: { color: colors.textSecondary, fontWeight: '500' },
    labelFocused: { color: colors.textPrimary, fontWeight: '700' },
  });
}
