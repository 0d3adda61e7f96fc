import { ScrollView, StyleSheet, View } from 'react-native';
import { SEAT_COPY } from '@/features/account/seats/copy';
import { type SeatLine, useSeatsDesk } from '@/features/account/seats/state';
import { useTexts } from '@/foundation';
import {
  Button,
  Focusable,
  Icon,
  type Palette,
  Rule,
  Spinner,
  StatusChip,
  StyledText,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { DoorPage } from './door-page';

/** The devices that are signed in to the account. */
export function SeatsPage({ onBack }: { onBack: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { lines, tally, loading, failed, retry, ask, busy, dropError } = useSeatsDesk();
  return (
    <DoorPage title={SEAT_COPY.title} onBack={onBack}>
      <ScrollView {...fitScroll} contentContainerStyle={styles.page}>
        {tally && (
          <View style={styles.tally}>
            <StyledText muted tKey={SEAT_COPY.inUse} />
            <StyledText>{t(SEAT_COPY.tally, tally)}</StyledText>
          </View>
        )}
        {dropError && (
          <StyledText variant="caption" color={colors.error} style={styles.fault}>
            {dropError}
          </StyledText>
        )}
        {loading && <Spinner fill={false} />}
        {failed && (
          <View style={styles.centred}>
            <StyledText muted tKey={SEAT_COPY.loadFailed} style={styles.words} />
            <Button size="sm" title={t(SEAT_COPY.retry)} onPress={retry} />
          </View>
        )}
        {!loading && !failed && lines.length === 0 && <StyledText muted tKey={SEAT_COPY.empty} style={styles.words} />}
        {lines.map((line) => (
          <SeatRow key={line.seat.id} line={line} locked={busy} onRemove={() => ask(line)} />
        ))}
        <StyledText variant="caption" muted tKey={SEAT_COPY.rules} style={styles.rules} />
      </ScrollView>
    </DoorPage>
  );
}

export default SeatsPage;

function SeatRow({ line, locked, onRemove }: { line: SeatLine; locked: boolean; onRemove: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { name, caption, here, busy } = line;
  return (
    <>
      <View style={styles.row}>
        <Icon name="devices" size={24} color={colors.textSecondary} />
        <View style={styles.names}>
          <View style={styles.nameLine}>
            <StyledText numberOfLines={1} style={styles.name}>
              {name}
            </StyledText>
            {here && <StatusChip tone="live" dot={false} label={t(SEAT_COPY.here)} />}
          </View>
          {caption !== '' && (
            <StyledText variant="caption" muted>
              {caption}
            </StyledText>
          )}
        </View>
        {busy && <Spinner look="ring" size="small" fill={false} />}
        {!busy && !here && (
          <Focusable
            onPress={onRemove}
            disabled={locked}
            accessibilityRole="button"
            accessibilityLabel={t(SEAT_COPY.removeLabel, { name })}
            accessibilityState={{ disabled: locked }}
            style={styles.remove}
          >
            <Icon name="logout" size={22} color={locked ? colors.textTertiary : colors.error} />
          </Focusable>
        )}
      </View>
      <Rule />
    </>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    page: { paddingHorizontal: spacing(4), paddingBottom: spacing(8) },
    tally: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: spacing(3) },
    fault: { paddingBottom: spacing(2) },
    centred: { alignItems: 'center', gap: spacing(4), paddingVertical: spacing(6) },
    words: { textAlign: 'center' },
    rules: { marginTop: spacing(6), textAlign: 'center' },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing(3), minHeight: 64, paddingVertical: spacing(3) },
    names: { flex: 1, gap: spacing(0.5) },
    nameLine: { flexDirection: 'row', alignItems: 'center', gap: spacing(2) },
    name: { flexShrink: 1, fontWeight: '600' },
    remove: { alignItems: 'center', justifyContent: 'center', width: 44, height: 44, marginRight: -spacing(2) },
  });
}
