import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

/** The height of one item. */
export const DOCK_ROW = 49;

export interface TabDockProps<Key extends string> {
  items: readonly { key: Key; icon: IconName; label: string }[];
  activeKey: Key;
  /** Told of a press on the active item too. */
  onSelect: (key: Key) => void;
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    dock: { flexDirection: 'row', backgroundColor: colors.surface },
    item: { flex: 1, minWidth: 0, height: DOCK_ROW, alignItems: 'center', justifyContent: 'center' },
    label: { marginTop: space.hair, fontSize: 11, lineHeight: 13 },
  });
}

/** A quiet row of tabs along the bottom of a page. */
export function TabDock<Key extends string>({ items, activeKey, onSelect, style }: TabDockProps<Key>) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { bottom, left, right } = useSafeAreaInsets();
  return (
    <View
      accessibilityRole="tablist"
      style={[styles.dock, { paddingBottom: bottom, paddingLeft: left, paddingRight: right }, style]}
    >
      {items.map(({ key, icon, label }) => {
        const ink = key === activeKey ? colors.accent : colors.textSecondary;
        return (
          <Focusable
            key={key}
            style={styles.item}
            accessibilityRole="tab"
            accessibilityLabel={label}
            accessibilityState={{ selected: key === activeKey }}
            onPress={() => onSelect(key)}
          >
            <Icon name={icon} size={24} color={ink} />
            <StyledText numberOfLines={1} color={ink} style={styles.label}>
              {label}
            </StyledText>
          </Focusable>
        );
      })}
    </View>
  );
}
