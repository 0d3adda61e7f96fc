import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

const CENTRE = { alignItems: 'center', justifyContent: 'center' } as const;

function makeMediaStyles({ colors, isTV, radius, spacing }: Palette) {
  const side = isTV ? spacing(2) : 8;
  return {
    ring: 'border',
    cap: 'round',
    iconSizes: { step: isTV ? 32 : 18, reset: 18 },
    variants: { label: 'mediaBody', value: isTV ? 'mediaHeading' : 'mediaBody', hint: 'mediaCaption' },
    leastValueWidth: undefined,
    lit: undefined,
    ...StyleSheet.create({
      line: {
        flexDirection: 'row',
        alignItems: 'center',
        paddingVertical: isTV ? spacing(3) : 12,
        marginBottom: isTV ? spacing(2) : 4,
      },
      label: { flex: 1 },
      value: { fontWeight: '700', textAlign: 'center' },
      step: {
        ...CENTRE,
        width: isTV ? 60 : 36,
        height: isTV ? 50 : 36,
        marginHorizontal: side,
        borderRadius: isTV ? radius.snug : radius.round,
        backgroundColor: colors.surfaceVariant,
      },
      reset: {
        ...CENTRE,
        width: isTV ? 45 : 36,
        height: isTV ? 45 : 36,
        marginRight: side,
        borderRadius: radius.round,
      },
      hint: { marginBottom: isTV ? spacing(3) : 8 },
    }),
  } as const;
}

function makePlainStyles({ colors, isTV, line, space, spacing }: Palette) {
  const side = spacing(isTV ? 12 : 9);
  const button = { ...CENTRE, width: side, height: side, borderWidth: line.rule, borderColor: colors.rule2 };
  const iconSize = isTV ? 28 : 18;
  return {
    ring: true,
    cap: 'square',
    iconSizes: { step: iconSize, reset: iconSize },
    variants: { label: isTV ? 'subtitle' : 'label', value: isTV ? 'heading' : 'label', hint: 'caption' },
    leastValueWidth: spacing(14),
    ...StyleSheet.create({
      line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
      label: { flex: 1 },
      value: { textAlign: 'center' },
      step: button,
      reset: button,
      lit: isTV ? { backgroundColor: colors.primaryWash } : {},
      hint: { marginTop: space.xs },
    }),
  } as const;
}

type Styles = ReturnType<typeof makeMediaStyles> | ReturnType<typeof makePlainStyles>;

interface StepperProps {
  label: string;
  value: string;
  lowerLabel: string;
  raiseLabel: string;
  onLower: () => void;
  onRaise: () => void;
  resetLabel?: string;
  onReset?: () => void;
  hint?: string;
  /** Keeps the keys in their place while the value changes. */
  valueWidth?: number;
  /** "media" suits what lies over the picture. */
  look?: 'media' | 'plain';
}

/** A value between a minus and a plus. */
export function Stepper({
  label,
  value,
  lowerLabel,
  raiseLabel,
  onLower,
  onRaise,
  resetLabel,
  onReset,
  hint,
  valueWidth,
  look = 'plain',
}: StepperProps) {
  const { colors } = usePalette();
  const { ring, cap, iconSizes, variants, leastValueWidth, ...styles } = usePaletteStyles<Styles>(
    look === 'media' ? makeMediaStyles : makePlainStyles,
  );
  const button = (kind: 'step' | 'reset', name: string | undefined, icon: ReactElement, onPress: () => void) => (
    <Focusable
      ring={ring}
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={onPress}
      style={styles[kind]}
      focusedStyle={styles.lit}
    >
      {icon}
    </Focusable>
  );
  const step = (name: string, icon: IconName, onPress: () => void) =>
    button('step', name, <Icon name={icon} cap={cap} size={iconSizes.step} color={colors.textPrimary} />, onPress);
  const lines = (
    <>
      <View style={styles.line}>
        <StyledText variant={variants.label} numberOfLines={2} style={styles.label}>
          {label}
        </StyledText>
        {onReset &&
          button(
            'reset',
            resetLabel,
            <Icon name="refresh" size={iconSizes.reset} color={colors.textSecondary} />,
            onReset,
          )}
        {step(lowerLabel, 'minus', onLower)}
        <StyledText variant={variants.value} style={[styles.value, { minWidth: valueWidth ?? leastValueWidth }]}>
          {value}
        </StyledText>
        {step(raiseLabel, 'plus', onRaise)}
      </View>
      {hint && (
        <StyledText variant={variants.hint} muted style={styles.hint}>
          {hint}
        </StyledText>
      )}
    </>
  );
  // A page puts gaps between its elements. As one element, a stepper and its hint have no gap between them.
  return look === 'media' ? lines : <View>{lines}</View>;
}
