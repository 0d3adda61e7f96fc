import { Children, Fragment, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Palette, StyledText, usePaletteStyles } from '@/kit';
import { prefInk, prefLook } from './pref-look';

function makeStyles(palette: Palette) {
  const ink = prefInk(palette.colors);
  const look = prefLook(palette);
  return StyleSheet.create({
    block: { marginTop: look.cardTop, paddingHorizontal: look.edge },
    title: {
      marginBottom: look.headBelow,
      textTransform: 'uppercase',
      fontWeight: '600',
      letterSpacing: look.headTrack,
    },
    card: { overflow: 'hidden', borderRadius: palette.radius.soft, backgroundColor: ink.card },
    rule: { height: palette.line.hair, backgroundColor: ink.well },
  });
}

/** A card of preference lines. Nothing but lines is drawn. */
export function PrefCard({ title, children }: { title?: string; children: ReactNode }) {
  const styles = usePaletteStyles(makeStyles);
  const lines = Children.toArray(children).filter((line) => isValidElement(line));
  return (
    <View style={styles.block}>
      {title ? (
        <StyledText variant="caption" muted accessibilityRole="header" style={styles.title}>
          {title}
        </StyledText>
      ) : null}
      <View style={styles.card}>
        {lines.map((line, index) => (
          <Fragment key={line.key}>
            {index > 0 && <View style={styles.rule} />}
            {line}
          </Fragment>
        ))}
      </View>
    </View>
  );
}
