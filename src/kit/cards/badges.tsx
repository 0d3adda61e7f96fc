import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Palette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';

function makeStyles({ colors, line, radius, spacing, isTV }: Palette) {
  return StyleSheet.create({
    launch: {
      alignSelf: 'flex-start',
      paddingHorizontal: spacing(isTV ? 1.5 : 1),
      paddingVertical: 2,
      borderRadius: radius.round,
      backgroundColor: colors.accent,
    },
    launchLabel: {
      color: colors.onAccent,
      fontSize: 10,
      lineHeight: 13,
      fontWeight: '800',
      letterSpacing: 0.5,
      textTransform: 'uppercase',
    },
    meta: {
      paddingHorizontal: spacing(1.5),
      paddingVertical: 1,
      borderWidth: line.hair,
      borderColor: colors.textSecondary,
      borderRadius: radius.art,
    },
  });
}

/** Marks the station with which the application starts. */
export function LaunchBadge({ label, style }: { label: string; style?: StyleProp<ViewStyle> }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={[styles.launch, style]}>
      <StyledText variant="caption" numberOfLines={1} style={styles.launchLabel}>
        {label}
      </StyledText>
    </View>
  );
}

/** A short fact about a title. */
export function MetaBadge({ label }: { label: string }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.meta}>
      <StyledText variant="caption" muted numberOfLines={1}>
        {label}
      </StyledText>
    </View>
  );
}
