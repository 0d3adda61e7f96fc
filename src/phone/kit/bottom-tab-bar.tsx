import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

export interface BottomTabBarProps<Key extends string> {
  items: readonly { key: Key; label: string; icon: IconName }[];
  activeKey: Key;
  /** Told of a press on the active tab too. */
  onSelect: (key: Key) => void;
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      backgroundColor: colors.surface,
      borderTopWidth: line.hair,
      borderTopColor: colors.rule2,
    },
    item: { flex: 1, minWidth: 0, alignItems: 'center', paddingTop: 10, paddingBottom: 8 },
    mark: { position: 'absolute', top: -line.hair, left: 16, right: 16, height: line.strong },
    label: { marginTop: space.xs, fontSize: 10, letterSpacing: 0.6 },
  });
}

/** The sections of the application, along the bottom of the screen. */
export function BottomTabBar<Key extends string>({ items, activeKey, onSelect, style }: BottomTabBarProps<Key>) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { bottom, left, right } = useSafeAreaInsets();
  return (
    <View
      accessibilityRole="tablist"
      style={[styles.bar, { paddingBottom: bottom, paddingLeft: left, paddingRight: right }, style]}
    >
      {items.map(({ key, label, icon }) => {
        const active = key === activeKey;
        return (
          <Focusable
            key={key}
            style={styles.item}
            accessibilityRole="tab"
            accessibilityLabel={label}
            accessibilityState={{ selected: active }}
            onPress={() => onSelect(key)}
          >
            <View style={[styles.mark, { backgroundColor: active ? colors.primary : colors.clear }]} />
            <Icon name={icon} size={22} color={active ? colors.primary : colors.textTertiary} />
            <StyledText
              variant="overline"
              numberOfLines={1}
              color={active ? colors.textPrimary : colors.textTertiary}
              style={styles.label}
            >
              {label}
            </StyledText>
          </Focusable>
        );
      })}
    </View>
  );
}
