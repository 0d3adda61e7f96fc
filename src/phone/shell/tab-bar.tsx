import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import type { PhoneTab } from './layers.types';
import { TABS, tabKeys } from './tabs';

export function TabBar({ tab, onSelect }: { tab: PhoneTab; onSelect: (tab: PhoneTab) => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const { bottom } = useSafeAreaInsets();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.bar, { paddingBottom: bottom }]}>
      {tabKeys().map((key) => (
        <Focusable
          key={key}
          style={styles.item}
          accessibilityRole="tab"
          accessibilityLabel={t(TABS[key].label)}
          accessibilityState={{ selected: key === tab }}
          onPress={() => onSelect(key)}
        >
          <Icon name={TABS[key].icon} color={key === tab ? colors.primary : colors.textSecondary} />
          <StyledText variant="caption" numberOfLines={1}>
            {t(TABS[key].label)}
          </StyledText>
        </Focusable>
      ))}
    </View>
  );
}

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    bar: { flexDirection: 'row', backgroundColor: colors.surface },
    item: { flex: 1, alignItems: 'center', gap: space.xs, paddingVertical: space.sm },
  });
}
