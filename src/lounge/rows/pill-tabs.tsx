import { useContext, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Focusable } from '@/kit/controls/focusable';
import { type Palette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { activeTabRef, LoungeSpotContext, type LoungeTab, tabEvents } from './section-tab-kit';

/** Plain tabs that switch on a press. */
export function LoungePillTabs({
  tabs,
  active,
  onPick,
  style,
}: {
  tabs: readonly LoungeTab[];
  active: string;
  onPick: (key: string) => void;
  style?: StyleProp<ViewStyle>;
}) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.row, style]}>
      {tabs.map((tab) => (
        <Pill key={tab.key} tab={tab} active={tab.key === active} onPick={onPick} styles={styles} />
      ))}
    </View>
  );
}

function Pill({
  tab,
  active,
  onPick,
  styles,
}: {
  tab: LoungeTab;
  active: boolean;
  onPick: (key: string) => void;
  styles: ReturnType<typeof makeStyles>;
}) {
  const spots = useContext(LoungeSpotContext);
  const [focused, setFocused] = useState(false);
  return (
    <Focusable
      ref={activeTabRef(active, spots?.tabs)}
      ring={false}
      {...tabEvents(() => onPick(tab.key), setFocused, spots?.spot)}
      accessibilityRole="tab"
      accessibilityLabel={tab.label}
      accessibilityState={{ selected: active }}
      style={[styles.pill, active && styles.pillActive, focused && styles.pillFocused]}
    >
      <StyledText numberOfLines={1} style={active ? styles.labelActive : styles.label}>
        {tab.label}
      </StyledText>
    </Focusable>
  );
}

function makeStyles({ colors, spacing, line, radius }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing(2) },
    pill: {
      paddingHorizontal: spacing(5),
      paddingVertical: spacing(2),
      borderRadius: radius.round,
      borderWidth: line.ring,
      borderColor: colors.clear,
      backgroundColor: colors.surfaceVariant,
    },
    pillActive: { backgroundColor: colors.accent },
    pillFocused: { borderColor: colors.textPrimary },
    label: { color: colors.textPrimary, fontWeight: '500' },
    labelActive: { color: colors.onPrimary, fontWeight: '700' },
  });
}
