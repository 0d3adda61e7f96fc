import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';
import type { SettingRowProps } from './setting-row';

interface SettingGroupProps {
  title?: string;
  footer?: string;
  /** Rows; nothing else is drawn. */
  children: ReactNode;
}

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    block: { paddingHorizontal: space.md, paddingBottom: space.lg },
    title: { marginBottom: space.sm },
    card: { borderWidth: line.rule, borderColor: colors.rule, backgroundColor: colors.surface },
    footer: { marginTop: space.sm },
  });
}

/** A titled card of rows, the last of which has no rule below it. */
export function SettingGroup({ title, footer, children }: SettingGroupProps) {
  const styles = usePaletteStyles(makeStyles);
  const rows = Children.toArray(children).filter((row) => isValidElement<SettingRowProps>(row));
  return (
    <View style={styles.block}>
      {title ? (
        <StyledText variant="overline" accessibilityRole="header" style={styles.title}>
          {title}
        </StyledText>
      ) : null}
      <View style={styles.card}>
        {rows.map((row, index) => (index === rows.length - 1 ? cloneElement(row, { noRule: true }) : row))}
      </View>
      {footer ? (
        <StyledText variant="caption" muted style={styles.footer}>
          {footer}
        </StyledText>
      ) : null}
    </View>
  );
}
