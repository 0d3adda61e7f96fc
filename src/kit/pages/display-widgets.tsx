import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { Focusable } from '@/kit/controls/focusable';
import { Icon } from '@/kit/icons/icon';
import { type Palette, type Space, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import type { IconName } from '../icons/glyphs';

const TOUCH_MARGIN = 8;

export type TileTone = 'primary' | 'accent' | 'error' | 'neutral';
type ChipTone = 'live' | 'rec' | 'flag' | 'sleep' | 'neutral';

function makeStyles({ colors, isTV, line, radius, space }: Palette) {
  const dot = isTV ? 10 : 6;
  return StyleSheet.create({
    tile: { alignItems: 'center', justifyContent: 'center' },
    panel: { borderRadius: radius.panel },
    panelRuled: { borderWidth: line.rule, borderColor: colors.rule },
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      paddingHorizontal: space.sm,
      paddingVertical: space.hair,
    },
    chipEdge: { borderWidth: line.hair },
    chipOnMedia: { backgroundColor: colors.mediaScrim },
    dot: { width: dot, height: dot, borderRadius: radius.dot, marginRight: space.xs + 2 },
    tick: { alignItems: 'center', justifyContent: 'center', borderWidth: line.strong, borderColor: colors.rule3 },
    tickOn: { borderColor: colors.primary, backgroundColor: colors.primary },
    header: { flexDirection: 'row', alignItems: 'flex-end', paddingBottom: space.sm, marginBottom: space.md },
    headerRuled: { borderBottomWidth: line.hair, borderBottomColor: colors.rule2 },
    headerLabel: { flex: 1 },
    headerMeta: { marginLeft: space.sm },
    headerAction: { marginLeft: space.md, paddingHorizontal: space.xs },
  });
}

interface IconTileProps {
  icon: IconName;
  tone?: TileTone;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

function tileColors({ colors }: Palette): Record<TileTone, { wash: string; ink: string }> {
  return {
    primary: { wash: colors.primaryWash, ink: colors.primary },
    accent: { wash: colors.accentWash, ink: colors.accentInk },
    error: { wash: colors.errorWash, ink: colors.error },
    neutral: { wash: colors.surfaceVariant, ink: colors.textSecondary },
  };
}

/** A glyph on a tinted square. */
export function IconTile({ icon, tone = 'primary', size, style }: IconTileProps) {
  const styles = usePaletteStyles(makeStyles);
  const { wash, ink } = usePaletteStyles(tileColors)[tone];
  const { isTV } = usePalette();
  const side = size ?? (isTV ? 48 : 32);
  return (
    <View style={[styles.tile, { width: side, height: side, backgroundColor: wash }, style]}>
      <Icon name={icon} size={Math.round(side * 0.56)} color={ink} />
    </View>
  );
}

interface PanelProps extends ViewProps {
  tone?: 'card' | 'inset' | 'clear';
  ruled?: boolean;
  padding?: Space | 'none';
}

export function Panel({ tone = 'card', ruled = true, padding = 'md', style, ...props }: PanelProps) {
  const { colors, space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const ground = {
    backgroundColor: { card: colors.surface, inset: colors.surfaceVariant, clear: colors.clear }[tone],
    padding: padding === 'none' ? 0 : space[padding],
  };
  return <View {...props} style={[styles.panel, ruled && styles.panelRuled, ground, style]} />;
}

interface RuleProps {
  /** The higher, the stronger. */
  level?: 1 | 2 | 3;
  vertical?: boolean;
  /** The space at the start of a horizontal rule. */
  inset?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

export function Rule({ level = 1, vertical = false, inset = 0, color, style }: RuleProps) {
  const { colors, line } = usePalette();
  const backgroundColor = color ?? { 1: colors.rule, 2: colors.rule2, 3: colors.rule3 }[level];
  const shape: ViewStyle = vertical ? { width: line.hair } : { height: line.hair, marginLeft: inset };
  return <View style={[{ alignSelf: 'stretch', backgroundColor }, shape, style]} />;
}

interface StatusChipProps {
  label: string;
  tone?: ChipTone;
  /** Live and recording chips have one unless told otherwise. */
  dot?: boolean;
  /** Lies over a picture or video. */
  onMedia?: boolean;
  style?: StyleProp<ViewStyle>;
}

function chipColors({ colors }: Palette): Record<ChipTone, { ink: string; ground: string; edge: string }> {
  return {
    live: { ink: colors.primary, ground: colors.primaryWash, edge: colors.primary },
    rec: { ink: colors.error, ground: colors.errorWash, edge: colors.error },
    flag: { ink: colors.accentInk, ground: colors.accentWash, edge: colors.accent },
    sleep: { ink: colors.textTertiary, ground: colors.surfaceVariant, edge: colors.rule2 },
    neutral: { ink: colors.textSecondary, ground: colors.clear, edge: colors.rule2 },
  };
}

export function StatusChip({
  label,
  tone = 'neutral',
  dot = tone === 'live' || tone === 'rec',
  onMedia = false,
  style,
}: StatusChipProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { ink, ground, edge } = usePaletteStyles(chipColors)[tone];
  const look = onMedia ? styles.chipOnMedia : [styles.chipEdge, { backgroundColor: ground, borderColor: edge }];
  return (
    <View style={[styles.chip, look, style]}>
      {dot && <View style={[styles.dot, { backgroundColor: ink }]} />}
      <StyledText variant="overline" color={onMedia ? colors.onMedia : ink} numberOfLines={1}>
        {label}
      </StyledText>
    </View>
  );
}

/** A check box that only shows its state: the row around it takes the presses. */
export function TickBox({ on, size = 22, radius = 0 }: { on: boolean; size?: number; radius?: number }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.tick, on && styles.tickOn, { width: size, height: size, borderRadius: radius }]}>
      {on && <Icon name="check" size={Math.round(size * 0.72)} color={colors.onPrimary} strokeWidth={2.25} />}
    </View>
  );
}

interface SectionHeaderProps {
  label: string;
  meta?: ReactNode;
  action?: { label: string; onPress: () => void };
  ruled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function SectionHeader({ label, meta, action, ruled = true, style }: SectionHeaderProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.header, ruled && styles.headerRuled, style]}>
      <StyledText variant="overline" numberOfLines={1} style={styles.headerLabel}>
        {label}
      </StyledText>
      {meta && (
        <StyledText variant="mono" muted style={styles.headerMeta}>
          {meta}
        </StyledText>
      )}
      {action && (
        <Focusable
          onPress={action.onPress}
          hitSlop={TOUCH_MARGIN}
          accessibilityRole="button"
          style={styles.headerAction}
        >
          <StyledText variant="label" color={colors.primary}>
            {action.label}
          </StyledText>
        </Focusable>
      )}
    </View>
  );
}
