import { StyleSheet, Switch, View } from 'react-native';
import {
  Focusable,
  Icon,
  type IconName,
  IconTile,
  type Palette,
  StyledText,
  type TileTone,
  usePalette,
  usePaletteStyles,
} from '@/kit';

export interface SettingRowProps {
  icon?: IconName;
  iconTone?: TileTone;
  label: string;
  sublabel?: string;
  value?: string;
  /** Shown with `onPress`, unless it is false. */
  chevron?: boolean;
  /** With it the row ends in a switch, and only that can be pressed. */
  toggle?: boolean;
  onToggle?: (on: boolean) => void;
  onPress?: () => void;
  disabled?: boolean;
  destructive?: boolean;
  noRule?: boolean;
}

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingLeft: space.md },
    disabled: { opacity: 0.45 },
    body: {
      flex: 1,
      alignSelf: 'stretch',
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingRight: space.md,
      paddingVertical: 10,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    afterIcon: { marginLeft: space.md },
    noRule: { borderBottomWidth: 0 },
    texts: { flex: 1 },
    sublabel: { marginTop: 2 },
    value: { maxWidth: '50%', textAlign: 'right' },
    // It leaves room for the words on the left.
    folded: { maxWidth: '38%' },
  });
}

/** One setting: what it is called, and a switch, a value or an arrow. */
export function SettingRow({
  icon,
  iconTone,
  label,
  sublabel,
  value,
  chevron,
  toggle,
  onToggle,
  onPress,
  disabled = false,
  destructive = false,
  noRule = false,
}: SettingRowProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const flips = toggle !== undefined;
  const row = [styles.row, disabled && styles.disabled];
  const face = (
    <>
      {icon && <IconTile icon={icon} size={30} tone={destructive ? 'error' : iconTone} />}
      <View style={[styles.body, icon && styles.afterIcon, noRule && styles.noRule]}>
        <View style={styles.texts}>
          <StyledText color={destructive ? colors.error : colors.textPrimary}>{label}</StyledText>
          {sublabel ? (
            <StyledText variant="caption" muted style={styles.sublabel}>
              {sublabel}
            </StyledText>
          ) : null}
        </View>
        {flips ? (
          <Switch
            accessibilityLabel={label}
            value={toggle}
            onValueChange={onToggle}
            disabled={disabled}
            trackColor={{ true: colors.primary, false: colors.rule2 }}
            thumbColor={colors.textPrimary}
          />
        ) : (
          <>
            {value ? (
              <StyledText variant="mono" muted style={[styles.value, sublabel ? styles.folded : null]}>
                {value}
              </StyledText>
            ) : null}
            {(chevron ?? Boolean(onPress)) && <Icon name="chevron-right" size={18} color={colors.textTertiary} />}
          </>
        )}
      </View>
    </>
  );
  return onPress && !flips ? (
    <Focusable
      style={row}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      onPress={onPress}
    >
      {face}
    </Focusable>
  ) : (
    <View style={row}>{face}</View>
  );
}
