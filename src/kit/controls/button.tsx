import { type Ref, useState } from 'react';
import {
  type GestureResponderEvent,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Icon } from '@/kit/icons/icon';
import { ProgressBar } from '@/kit/pages/progress-bar';
import { shareOf } from '@/kit/palette/art-geometry';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import type { IconName } from '../icons/glyphs';
import { FOCUS_BORDER, Focusable, focusableDisabled, pressUnlessDisabled } from './focusable';
import { useLit } from './lit';

const NO_PARALLAX = { enabled: false };
const DISABLED = { disabled: true };

export type ButtonVariant = 'primary' | 'secondary' | 'danger' | 'ghost' | 'plate' | 'ink';

export interface ButtonProps {
  title: string;
  onPress?: (event: GestureResponderEvent) => void;
  onFocus?: PressableProps['onFocus'];
  onBlur?: PressableProps['onBlur'];
  variant?: ButtonVariant;
  size?: 'md' | 'sm';
  /** "media" is the look of the player and of dialogs over video. */
  shape?: 'square' | 'soft' | 'media';
  icon?: IconName;
  hasTVPreferredFocus?: boolean;
  disabled?: boolean;
  /** A share between 0 and 1, drawn along the bottom edge. */
  progress?: number | null;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<FocusNode>;
}

function variantInks({ colors }: Palette): Record<ButtonVariant, { fill: string; ink: string; edge: string }> {
  const { clear } = colors;
  return {
    primary: { fill: colors.primary, ink: colors.onPrimary, edge: colors.primary },
    secondary: { fill: clear, ink: colors.textPrimary, edge: colors.rule3 },
    danger: { fill: clear, ink: colors.error, edge: colors.error },
    ghost: { fill: clear, ink: colors.primary, edge: clear },
    plate: { fill: colors.surfaceVariant, ink: colors.textPrimary, edge: colors.surfaceVariant },
    ink: { fill: colors.textPrimary, ink: colors.background, edge: colors.textPrimary },
  };
}

function makeStyles(palette: Palette) {
  const { colors, controlHeight, line, radius, space, spacing } = palette;
  const framePadding = Math.round(spacing(0.75));
  const inks = variantInks(palette);
  const fills = Object.entries(inks).map(([variant, { fill, edge }]) => [
    variant,
    { backgroundColor: fill, borderColor: edge },
  ]);
  return {
    inks,
    variants: StyleSheet.create(Object.fromEntries(fills)) as Record<ButtonVariant, ViewStyle>,
    ...StyleSheet.create({
      base: {
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: space.sm,
        borderWidth: line.rule,
      },
      md: { minHeight: controlHeight, paddingHorizontal: space.lg },
      sm: { minHeight: Math.round(controlHeight * 0.75), paddingHorizontal: space.md },
      square: { borderRadius: radius.control },
      soft: { borderRadius: radius.soft, minWidth: 140, overflow: 'hidden' },
      disabled: { opacity: 0.4 },
      ghostLit: { backgroundColor: colors.primaryWash },
      title: { flexShrink: 1 },
      track: { position: 'absolute', left: 0, right: 0, bottom: 0, height: line.strong, backgroundColor: colors.clear },
      frame: {
        padding: framePadding,
        borderWidth: FOCUS_BORDER,
        borderColor: colors.clear,
        borderRadius: radius.soft + framePadding + FOCUS_BORDER,
      },
      frameLit: { borderColor: colors.accent },
      media: {
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing(2),
        paddingVertical: spacing(3),
        paddingHorizontal: spacing(5),
        borderRadius: radius.soft,
      },
      mediaDisabled: { opacity: 0.5 },
      mediaLit: { opacity: 1 },
    }),
  };
}

export function Button(props: ButtonProps) {
  return props.shape === 'media' ? <MediaButton {...props} /> : <PlainButton {...props} />;
}

function PlainButton({
  title,
  onPress,
  variant = 'primary',
  size = 'md',
  shape = 'square',
  icon,
  disabled = false,
  progress,
  accessibilityLabel = title,
  style,
  ...rest
}: ButtonProps) {
  const { isTV, typography } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { ink } = styles.inks[variant];
  const share = shareOf(progress);
  return (
    <Focusable
      {...rest}
      onPress={pressUnlessDisabled(disabled, onPress)}
      disabled={focusableDisabled(disabled, isTV)}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={disabled ? DISABLED : undefined}
      style={[
        styles.base,
        styles.variants[variant],
        size === 'sm' ? styles.sm : styles.md,
        shape === 'soft' ? styles.soft : styles.square,
        disabled && styles.disabled,
        style,
      ]}
      focusedStyle={variant === 'ghost' && styles.ghostLit}
    >
      {icon && <Icon name={icon} size={typography.label.lineHeight} color={ink} />}
      <StyledText variant="label" color={ink} numberOfLines={1} style={styles.title}>
        {title}
      </StyledText>
      {share !== null && <ProgressBar fraction={share} fillColor={ink} style={styles.track} />}
    </Focusable>
  );
}

function MediaButton({
  title,
  onPress,
  onFocus,
  onBlur,
  variant = 'primary',
  icon,
  hasTVPreferredFocus,
  disabled = false,
  accessibilityLabel = title,
  style,
  ref,
}: ButtonProps) {
  const { isTV, typography } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lit, follow } = useLit(onFocus, onBlur);
  const [pressed, setPressed] = useState(false);
  const { ink } = styles.inks[variant];
  return (
    <View style={[styles.frame, (lit || pressed) && styles.frameLit, style]}>
      <Focusable
        ref={ref}
        ring={false}
        tvParallaxProperties={NO_PARALLAX}
        hasTVPreferredFocus={hasTVPreferredFocus}
        {...follow}
        onPressIn={() => setPressed(true)}
        onPressOut={() => setPressed(false)}
        onPress={pressUnlessDisabled(disabled, onPress)}
        disabled={focusableDisabled(disabled, isTV)}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={disabled ? DISABLED : undefined}
        style={[styles.media, styles.variants[variant], disabled && styles.mediaDisabled]}
        focusedStyle={styles.mediaLit}
      >
        {icon && <Icon name={icon} size={typography.mediaBody.fontSize} color={ink} cap="round" />}
        <StyledText variant="mediaBody" color={ink} numberOfLines={1} style={styles.title}>
          {title}
        </StyledText>
      </Focusable>
    </View>
  );
}
