import { memo, type Ref } from 'react';
import { type ColorValue, StyleSheet, Text, type TextProps } from 'react-native';
import { type TextValues, useTexts } from '@/foundation/texts/i18n';
import { type Palette, type TextVariant, usePaletteStyles } from '@/kit/palette/palette';

interface StyledTextProps extends TextProps {
  variant?: TextVariant;
  color?: ColorValue;
  /** Secondary colour, unless a colour is given. */
  muted?: boolean;
  /** Looked up in the interface language and shown in place of the children. */
  tKey?: string;
  tValues?: TextValues;
  ref?: Ref<Text>;
}

function makeStyles({ colors, typography }: Palette) {
  return {
    variants: StyleSheet.create(typography),
    inks: StyleSheet.create({ plain: { color: colors.textPrimary }, soft: { color: colors.textSecondary } }),
  };
}

/** The one text element of the application. */
export const StyledText = memo(function StyledText({ tKey, tValues, ...props }: StyledTextProps) {
  // Only texts that are looked up listen for a change of language.
  return tKey ? <LookedUpText tKey={tKey} tValues={tValues} {...props} /> : <DrawnText {...props} />;
});

function LookedUpText({ tKey, tValues, ...props }: StyledTextProps & { tKey: string }) {
  const t = useTexts();
  return <DrawnText {...props}>{t(tKey, tValues)}</DrawnText>;
}

function DrawnText({
  variant = 'body',
  color,
  muted = false,
  style,
  ...props
}: Omit<StyledTextProps, 'tKey' | 'tValues'>) {
  const { variants, inks } = usePaletteStyles(makeStyles);
  const ink = color ? { color } : muted || variant === 'overline' ? inks.soft : inks.plain;
  return <Text {...props} style={[variants[variant], ink, style]} />;
}
