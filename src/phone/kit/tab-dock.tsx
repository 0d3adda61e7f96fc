import { StyleSheet } from 'react-native';
import { Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { TabFrame, type TabFrameProps } from './tab-frame';

/** The height of one item. */
export const DOCK_ROW = 49;

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    dock: { backgroundColor: colors.surface },
    item: { height: DOCK_ROW, justifyContent: 'center' },
    label: { marginTop: space.hair, fontSize: 11, lineHeight: 13 },
  });
}

/** A quiet row of tabs along the bottom of a page. */
export function TabDock<Key extends string>({ style, ...tabs }: TabFrameProps<Key>) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <TabFrame
      {...tabs}
      style={[styles.dock, style]}
      itemStyle={styles.item}
      drawFace={({ icon, label }, active) => {
        const ink = active ? colors.accent : colors.textSecondary;
        return (
          <>
            <Icon name={icon} size={24} color={ink} />
            <StyledText numberOfLines={1} color={ink} style={styles.label}>
              {label}
            </StyledText>
          </>
        );
      }}
    />
  );
}
