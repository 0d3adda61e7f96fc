import { StyleSheet } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    line: { textAlign: 'center', paddingHorizontal: spacing(6), paddingVertical: spacing(12) },
  });
}

/** Says that a list has nothing. */
export function EmptyLine({ text }: { text: string }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <StyledText muted style={styles.line}>
      {text}
    </StyledText>
  );
}
