import { StyleSheet } from 'react-native';
import { type IconName, usePalette } from '@/kit';
import { IconPress } from '@/phone/kit/icon-press';

interface MediaIconButtonProps {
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
    <IconPress
      icon={icon}
      size={22}
      tint={colors.onMedia}
      style={[styles.button, { backgroundColor: active ? colors.primary : colors.mediaScrim }]}
      hitSlop={6}
      label={label}
      accessibilityState={active === undefined ? undefined : { selected: active }}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
