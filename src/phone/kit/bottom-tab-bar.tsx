import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { TabFrame, type TabFrameProps } from './tab-frame';

/** A narrower tab has no room between the letters of a long word, least of all with large text. */
const ROOMY_TAB = 72;
/** The width that a letter needs, with some room for large text. */
const LETTER = 7;
/** The narrowest tab that a finger can hit. */
const LEAST_TAB = 48;

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    bar: { backgroundColor: colors.surface, borderTopWidth: line.hair, borderTopColor: colors.rule2 },
    item: { paddingTop: 10, paddingBottom: 8 },
    fitted: { flexBasis: 'auto', minWidth: LEAST_TAB },
    mark: { position: 'absolute', top: -line.hair, left: 16, right: 16, height: line.strong },
    label: { marginTop: space.xs, fontSize: 10, letterSpacing: 0.6 },
    dense: { letterSpacing: 0 },
  });
}

/** The sections of the application, along the bottom of the screen. */
export function BottomTabBar<Key extends string>({ style, ...tabs }: TabFrameProps<Key>) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const share = useWindowDimensions().width / tabs.items.length;
  const dense = share < ROOMY_TAB;
  // Some languages have thirteen letters for "Settings": a long name takes its room from the short ones, if they have any.
  const fitted = share > LEAST_TAB && tabs.items.some(({ label }) => label.length * LETTER > share);
  return (
    <TabFrame
      {...tabs}
      style={[styles.bar, style]}
      itemStyle={[styles.item, fitted && styles.fitted]}
      drawFace={({ icon, label }, active) => (
        <>
          <View style={[styles.mark, { backgroundColor: active ? colors.primary : colors.clear }]} />
          <Icon name={icon} size={22} color={active ? colors.primary : colors.textTertiary} />
          <StyledText
            variant="overline"
            numberOfLines={1}
            color={active ? colors.textPrimary : colors.textTertiary}
            style={[styles.label, dense && styles.dense]}
          >
            {label}
          </StyledText>
        </>
      )}
    />
  );
}
