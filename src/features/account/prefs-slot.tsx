import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { type Palette, requestApprove, StyledText, useFocusSettled, usePaletteStyles } from '@/kit';
import { LoungeActionButton, useLoungeEntry } from '@/lounge';

const COPY = { title: 'q4byyl7v', signOut: 'qkjv0fma', ask: 'q832ga1s' } as const;

/** The settings section, with the way out of the account. */
export function LoungePrefsSlot({ onSignout }: { onSignout: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const claim = useLoungeEntry();
  const settled = useFocusSettled();
  const ask = () =>
    requestApprove({
      title: t(COPY.ask),
      approveLabel: t(COPY.signOut),
      destructive: true,
      onApprove: onSignout,
    });
  return (
    <View style={styles.page}>
      <StyledText variant="title">{t(COPY.title)}</StyledText>
      <View style={styles.rows}>
        <LoungeActionButton
          ref={claim}
          block
          icon="logout"
          title={t(COPY.signOut)}
          hasTVPreferredFocus={settled}
          onPress={ask}
        />
      </View>
    </View>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    page: { flex: 1, padding: spacing(10) },
    rows: { width: 480, marginTop: spacing(6) },
  });
}
