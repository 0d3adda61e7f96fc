import { StyleSheet } from 'react-native';
import { Focusable, Icon, type IconName, usePalette } from '@/kit';

export interface MediaIconButtonProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  /** Only for a button that is on or off. */
  active?: boolean;
}

/** A square button on a camera's picture. */
export function MediaIconButton({ icon, label, onPress, active }: MediaIconButtonProps) {
  const { colors } = usePalette();
  return (
    <Focusable
      style={[styles.button, { backgroundColor: active ? colors.primary : colors.mediaScrim }]}
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={active === undefined ? undefined : { selected: active }}
      onPress={onPress}
    >
      <Icon name={icon} size={22} color={colors.onMedia} />
    </Focusable>
  );
}

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
