import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { twoDigits, useTexts } from '@/foundation';
import {
  Button,
  type Palette,
  Panel,
  SectionHeader,
  Spinner,
  StyledText,
  useBlockFocusSettled,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { LoungeSelectLayer } from '@/lounge';
import { PATROL_COPY, SIGHT_COPY } from '../copy';
import { useSights } from '../ledger';
import { effectiveScope, PATROL_INTERVALS_SEC, patrolQueue, usePatrolPrefs } from '../patrol';
import { listRooms } from '../rooms';
import { PaneHeader, SelectField } from './widgets';

/** No room can have this name: theirs never begin with a blank. */
const ALL_KEY = ' all';

/** Which cameras the patrol visits, and for how long. */
export function PatrolPage({ onStart }: { onStart: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const settled = useBlockFocusSettled();
  const { cameras, loaded } = useSights();
  const [prefs, setPrefs] = usePatrolPrefs();
  const [picking, setPicking] = useState<'scope' | 'interval' | null>(null);
  if (!loaded) return <Spinner />;

  const rooms = listRooms(cameras);
  const scope = effectiveScope(prefs.scope, rooms);
  const queue = patrolQueue(cameras, scope);
  const empty = queue.length === 0;
  const seconds = (count: number) => t(PATROL_COPY.seconds, { seconds: count });
  const close = () => setPicking(null);
  return (
    <View style={styles.page}>
      <PaneHeader title={t(SIGHT_COPY.patrol)} meta={twoDigits(queue.length)} />
      <View style={styles.columns}>
        <View style={styles.choices}>
          <StyledText muted tKey={PATROL_COPY.intro} style={styles.intro} />
          <View style={styles.fields}>
            <View style={styles.field}>
              <SelectField
                label={t(PATROL_COPY.scope)}
                value={scope.kind === 'room' ? scope.room : t(PATROL_COPY.all)}
                onPress={() => setPicking('scope')}
                hasTVPreferredFocus={settled && empty}
              />
            </View>
            <View style={styles.field}>
              <SelectField
                label={t(PATROL_COPY.interval)}
                value={seconds(prefs.intervalSec)}
                onPress={() => setPicking('interval')}
              />
            </View>
          </View>
          {empty && <StyledText color={colors.accent} tKey={PATROL_COPY.empty} />}
          <Button
            title={t(PATROL_COPY.start)}
            icon="play"
            disabled={empty}
            onPress={onStart}
            hasTVPreferredFocus={settled && !empty}
            style={styles.start}
          />
        </View>
        <Panel style={styles.queue}>
          <SectionHeader label={t(PATROL_COPY.order)} meta={twoDigits(queue.length)} />
          <ScrollView>
            {queue.map(({ id, name }, place) => (
              <StyledText key={id} variant="mono" numberOfLines={1} style={styles.queued}>
                {`${twoDigits(place + 1)}  ${name.toLocaleUpperCase()}`}
              </StyledText>
            ))}
          </ScrollView>
        </Panel>
      </View>
      <LoungeSelectLayer
        visible={picking === 'scope'}
        title={t(PATROL_COPY.scope)}
        options={[{ key: ALL_KEY, label: t(PATROL_COPY.all) }, ...rooms.map((room) => ({ key: room, label: room }))]}
        selectedKey={scope.kind === 'room' ? scope.room : ALL_KEY}
        onSelect={(key) => {
          setPrefs({ ...prefs, scope: key === ALL_KEY ? { kind: 'all' } : { kind: 'room', room: key } });
          close();
        }}
        onClose={close}
      />
      <LoungeSelectLayer
        visible={picking === 'interval'}
        title={t(PATROL_COPY.interval)}
        options={PATROL_INTERVALS_SEC.map((count) => ({ key: `${count}`, label: seconds(count) }))}
        selectedKey={`${prefs.intervalSec}`}
        onSelect={(key) => {
          setPrefs({ ...prefs, intervalSec: Number(key) });
          close();
        }}
        onClose={close}
      />
    </View>
  );
}

function makeStyles({ space }: Palette) {
  return StyleSheet.create({
    page: { flex: 1, padding: space.xl },
    columns: { flex: 1, flexDirection: 'row', gap: space.xxl },
    choices: { flex: 3, gap: space.lg },
    intro: { maxWidth: 900 },
    fields: { flexDirection: 'row', gap: space.lg },
    field: { flex: 1 },
    start: { alignSelf: 'flex-start' },
    queue: { flex: 2 },
    queued: { paddingVertical: space.xs },
  });
}
