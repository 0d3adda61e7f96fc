import { StyleSheet, View } from 'react-native';
import { MULTIVIEW_WORDS } from '@/features/multiview/copy';
import { useTexts, useTextsLanguage } from '@/foundation';
import { Button, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { pluralBand } from '@/state';
import { EMPTY_COPY, PHONE_MULTIVIEW_COPY } from './copy';

export function EmptyPanel({ cap, onAdd }: { cap: number; onAdd: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.panel}>
      <StyledText variant="mediaHeading" tKey={MULTIVIEW_WORDS.emptyTitle} color={colors.onMedia} />
      <StyledText
        variant="mediaBody"
        tKey={EMPTY_COPY[pluralBand(useTextsLanguage(), cap)]}
        tValues={{ count: cap }}
        color={colors.onMediaSoft}
        style={styles.body}
      />
      <Button shape="media" icon="plus" title={t(PHONE_MULTIVIEW_COPY.addMany)} onPress={onAdd} />
    </View>
  );
}

const makeStyles = ({ spacing }: Palette) =>
  StyleSheet.create({
    panel: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing(3), padding: spacing(6) },
    body: { textAlign: 'center' },
  });
