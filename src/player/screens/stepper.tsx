import { StyleSheet, View } from 'react-native';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

function makeStyles({ colors, isTV, radius, spacing }: Palette) {
  const side = isTV ? spacing(2) : 8;
  const round = { alignItems: 'center', justifyContent: 'center' } as const;
  return StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingVertical: isTV ? spacing(3) : 12,
      marginBottom: isTV ? spacing(2) : 4,
    },
    label: { flex: 1 },
    value: { fontWeight: '700', textAlign: 'center' },
    step: {
      ...round,
      width: isTV ? 60 : 36,
      height: isTV ? 50 : 36,
      marginHorizontal: side,
      borderRadius: isTV ? radius.snug : radius.round,
      backgroundColor: colors.surfaceVariant,
    },
    reset: { ...round, width: isTV ? 45 : 36, height: isTV ? 45 : 36, marginRight: side, borderRadius: radius.round },
    hint: { marginBottom: isTV ? spacing(3) : 8 },
  });
}

export interface StepperProps {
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
}: StepperProps) {
  const { colors, isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const step = (name: string, icon: IconName, onPress: () => void) => (
    <Focusable ring="border" accessibilityRole="button" accessibilityLabel={name} onPress={onPress} style={styles.step}>
      <Icon name={icon} cap="round" size={isTV ? 32 : 18} color={colors.textPrimary} />
    </Focusable>
  );
  return (
    <>
      <View style={styles.line}>
        <StyledText variant="mediaBody" numberOfLines={1} style={styles.label}>
          {label}
        </StyledText>
        {onReset && (
          <Focusable
            ring="border"
            accessibilityRole="button"
            accessibilityLabel={resetLabel}
            onPress={onReset}
            style={styles.reset}
          >
            <Icon name="refresh" size={18} color={colors.textSecondary} />
          </Focusable>
        )}
        {step(lowerLabel, 'minus', onLower)}
        <StyledText variant={isTV ? 'mediaHeading' : 'mediaBody'} style={[styles.value, { minWidth: valueWidth }]}>
          {value}
        </StyledText>
        {step(raiseLabel, 'plus', onRaise)}
      </View>
      {hint && (
        <StyledText variant="mediaCaption" muted style={styles.hint}>
          {hint}
        </StyledText>
      )}
    </>
  );
}
