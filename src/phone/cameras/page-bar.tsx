import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SIGHT_COPY } from '@/cameras/copy';
import { useTexts } from '@/foundation';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';
import { IconPress } from '@/phone/kit/icon-press';

interface PageBarProps {
  title: string;
  onReturn: () => void;
  /** Stands at the end of the row. */
  trailing?: ReactNode;
}

/** The head of a camera page above the tabs. */
export function PageBar({ title, onReturn, trailing }: PageBarProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.bar}>
      <IconPress
        icon="arrow-left"
        size={22}
        style={styles.back}
        hitSlop={8}
        label={t(SIGHT_COPY.back)}
        onPress={onReturn}
      />
      <StyledText variant="subtitle" numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {title}
      </StyledText>
      {trailing}
    </View>
  );
}

function makeStyles({ colors, controlHeight, line, space }: Palette) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: controlHeight + space.sm,
      paddingRight: space.md,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    back: { width: controlHeight, height: controlHeight, alignItems: 'center', justifyContent: 'center' },
    title: { flex: 1 },
  });
}
