import { memo, type Ref } from 'react';
import { StyleSheet } from 'react-native';
import { Focusable, type FocusNode, type Palette, Photo, StyledText, usePaletteStyles } from '@/kit';
import { type GuideTextType, insideFrame } from './cell';
import type { NextFocus } from './steps';

interface LoungeGuideRowHeadProps {
  ref?: Ref<FocusNode>;
  height: number;
  logoSize: number;
  logoUrl: string | null;
  name: string;
  textType: GuideTextType;
  nextFocus?: NextFocus;
  onPress: () => void;
  onFocus: () => void;
}

/** The station whose programmes stand beside it. */
export const LoungeGuideRowHead = memo(function LoungeGuideRowHead({
  ref,
  height,
  logoSize,
  logoUrl,
  name,
  textType,
  nextFocus,
  onPress,
  onFocus,
}: LoungeGuideRowHeadProps) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      ref={ref}
      ring={false}
      {...nextFocus}
      onFocus={onFocus}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={name}
      style={[styles.head, { height }]}
      focusedStyle={styles.focused}
    >
      <Photo url={logoUrl} width={logoSize} height={logoSize} fit="contain" />
      <StyledText variant="caption" numberOfLines={2} style={[styles.name, textType]}>
        {name}
      </StyledText>
    </Focusable>
  );
});

function makeStyles(palette: Palette) {
  const { colors, spacing, line } = palette;
  return StyleSheet.create({
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(2),
      paddingHorizontal: spacing(2),
      borderBottomWidth: line.hair,
      borderColor: colors.rule,
    },
    focused: insideFrame(palette),
    name: { flex: 1 },
  });
}
