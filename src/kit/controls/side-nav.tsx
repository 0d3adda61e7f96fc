import type { ReactNode, Ref } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Icon } from '@/kit/icons/icon';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import type { IconName } from '../icons/glyphs';
import { Focusable } from './focusable';

interface SideNavItem<Key extends string = string> {
  key: Key;
  icon: IconName;
  label: string;
}

interface SideNavRailProps<Key extends string> {
  items: readonly SideNavItem<Key>[];
  activeKey: string;
  onSelect: (key: Key) => void;
  onItemFocus?: (key: Key) => void;
  onItemBlur?: (key: Key) => void;
  /** Reaches the selected row. */
  activeFocusRef?: Ref<FocusNode>;
  /** The selected row asks for the first focus. */
  preferActiveFocus?: boolean;
  header?: ReactNode;
  footer?: ReactNode;
  width?: number;
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ colors, controlHeight, isTV, line, space }: Palette) {
  return StyleSheet.create({
    rail: {
      width: isTV ? 340 : 240,
      paddingVertical: space.xl,
      paddingHorizontal: space.md,
      backgroundColor: colors.surface,
      borderRightWidth: line.hair,
      borderRightColor: colors.rule,
    },
    header: { paddingHorizontal: space.sm, marginBottom: space.xl },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      minHeight: controlHeight,
      paddingHorizontal: space.md,
      marginBottom: space.xs,
    },
    rowActive: { backgroundColor: colors.primaryWash },
    bar: { position: 'absolute', left: 0, top: 0, bottom: 0, width: line.strong, backgroundColor: colors.primary },
    label: { flex: 1 },
    spacer: { flex: 1 },
    footer: { paddingHorizontal: space.sm },
  });
}

/** A fixed rail of a few sections; its holder keeps the selection. */
export function SideNavRail<Key extends string>({
  items,
  activeKey,
  onSelect,
  onItemFocus,
  onItemBlur,
  activeFocusRef,
  preferActiveFocus,
  header,
  footer,
  width,
  style,
}: SideNavRailProps<Key>) {
  const { colors, isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.rail, width !== undefined && { width }, style]}>
      {header && <View style={styles.header}>{header}</View>}
      {items.map(({ key, icon, label }) => {
        const active = key === activeKey;
        return (
          <Focusable
            key={key}
            ref={active ? activeFocusRef : undefined}
            hasTVPreferredFocus={active && preferActiveFocus}
            onPress={() => onSelect(key)}
            onFocus={() => onItemFocus?.(key)}
            onBlur={() => onItemBlur?.(key)}
            accessibilityRole="tab"
            accessibilityLabel={label}
            accessibilityState={{ selected: active }}
            style={[styles.row, active && styles.rowActive]}
          >
            {active && <View style={styles.bar} />}
            <Icon name={icon} size={isTV ? 32 : 22} color={active ? colors.primary : colors.textSecondary} />
            <StyledText variant="subtitle" muted={!active} numberOfLines={1} style={styles.label}>
              {label}
            </StyledText>
          </Focusable>
        );
      })}
      <View style={styles.spacer} />
      {footer && <View style={styles.footer}>{footer}</View>}
    </View>
  );
}
