import type { ReactNode } from 'react';
import { type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { LogoPhoto, type Palette, StyledText, useLogoShape, usePalette, usePaletteStyles } from '@/kit';
import { type MastheadAction, MastheadActions } from './masthead-actions';
import { mastheadLogoSize } from './masthead-logo';

interface MastheadProps {
  title: string;
  logoSource?: ImageSourcePropType | null;
  /** For a logo that needs a ground of its own. */
  logoOnPlate?: boolean;
  actions?: readonly MastheadAction[];
  badge?: ReactNode;
}

function makeStyles({ colors, radius, spacing, typography }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: spacing(12),
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(2),
    },
    tile: {
      alignItems: 'center',
      justifyContent: 'center',
      width: spacing(7),
      height: spacing(7),
      borderRadius: radius.snug,
      backgroundColor: colors.surfaceVariant,
    },
    plate: { padding: spacing(1), borderRadius: radius.snug, backgroundColor: colors.artPlate },
    title: { flexShrink: 1, marginLeft: spacing(3), fontSize: Math.round(typography.heading.fontSize * 1.1) },
    gap: { flexGrow: 1 },
  });
}

/** The head of a page: the brand's mark, the title, and what can be done here. */
export function Masthead({ title, logoSource, logoOnPlate = false, actions = [], badge }: MastheadProps) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.row}>
      {logoSource ? (
        <Logo source={logoSource} onPlate={logoOnPlate} />
      ) : (
        <View style={styles.tile}>
          <StyledText variant="heading" color={colors.accent}>
            {(Array.from(title)[0] ?? '').toLocaleUpperCase()}
          </StyledText>
        </View>
      )}
      <StyledText variant="title" numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {title}
      </StyledText>
      <View style={styles.gap} />
      {badge}
      <MastheadActions actions={actions} />
    </View>
  );
}

function Logo({ source, onPlate }: { source: ImageSourcePropType; onPlate: boolean }) {
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { aspect, onSize } = useLogoShape(source);
  const size = mastheadLogoSize(spacing(8), aspect, spacing(30), onPlate ? spacing(1) : 0);
  return (
    <View style={onPlate && styles.plate}>
      <LogoPhoto source={source} priority="high" style={size} onSize={onSize} />
    </View>
  );
}
