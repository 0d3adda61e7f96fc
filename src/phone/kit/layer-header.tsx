import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { type Palette, Photo, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { COPY } from './copy';
import { IconPress } from './icon-press';

const BACK_GLYPH = 26;
const BACK_SLOP = 8;
const LOGO = 32;

interface LayerHeaderProps {
  title: string;
  logo?: string | null;
  onBack: () => void;
  /** Stands at the end of the row. */
  corner?: ReactNode;
}

function makeStyles({ controlHeight, spacing }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(2),
      minHeight: controlHeight,
      paddingHorizontal: spacing(3),
      paddingVertical: spacing(1),
    },
    title: { flex: 1 },
  });
}

/** The way back, and what the layer is about. */
export function LayerHeader({ title, logo, onBack, corner }: LayerHeaderProps) {
  const t = useTexts();
  const { radius } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.row}>
      <IconPress icon="chevron-left" size={BACK_GLYPH} hitSlop={BACK_SLOP} label={t(COPY.back)} onPress={onBack} />
      {logo ? <Photo url={logo} width={LOGO} height={LOGO} radius={radius.snug} fit="contain" /> : null}
      <StyledText variant="title" numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {title}
      </StyledText>
      {corner}
    </View>
  );
}
