import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, TVFocusGuideView, View } from 'react-native';
import { useTexts } from '@/foundation';
import {
  Button,
  InputField,
  type Palette,
  Panel,
  SectionHeader,
  StyledText,
  useBlockFocusSettled,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { LoungeSelectLayer } from '@/lounge';
import { ADD_COPY, SIGHT_COPY } from '../copy';
import { createSight, useSights } from '../ledger';
import { listRooms } from '../rooms';
import {
  CODE_EXAMPLES,
  composeRtspUrl,
  DEFAULT_RTSP_PORT,
  DEFAULT_SIGHT_HANDLE,
  defaultNameFor,
  maskUrlCreds,
  parseSightCode,
  SIGHT_MARQUES,
} from '../sight-codes';
import type { Sight } from '../sights.types';
import { NO_ROOM_KEY } from './sight-pickers';
import { PaneHeader, SelectField } from './widgets';

const NEW_ROOM_KEY = ' new';

const BLANK = {
  code: '',
  brandKey: SIGHT_MARQUES[0].key as string,
  host: '',
  port: DEFAULT_RTSP_PORT,
  username: DEFAULT_SIGHT_HANDLE,
  password: '',
  name: '',
  room: NO_ROOM_KEY,
  newRoom: '',
};

export interface CreateSightPageProps {
  onCreated: (camera: Sight) => void;
  onClose: () => void;
}

/** Adds a camera by its code or by its address on the network. */
export function CreateSightPage({ onCreated, onClose }: CreateSightPageProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const settled = useBlockFocusSettled();
  const [form, setForm] = useState(BLANK);
  const [fault, setFault] = useState<keyof typeof ADD_COPY | null>(null);
  const [picking, setPicking] = useState<'brand' | 'room' | null>(null);
  const rooms = listRooms(useSights().cameras);

  const fill = (part: Partial<typeof BLANK>) => setForm((now) => ({ ...now, ...part }));
  const parsed = form.code.trim() ? parseSightCode(form.code) : null;
  const url = parsed?.url ?? composeRtspUrl(form);
  const host = form.host.trim();
  const roomLabel = { [NO_ROOM_KEY]: t(SIGHT_COPY.noRoom), [NEW_ROOM_KEY]: t(ADD_COPY.newRoom) }[form.room];

  const save = () => {
    if (url === null) {
      setFault(form.code.trim() ? 'unreadable' : 'hostMissing');
      return;
    }
    const name = form.name.trim() || parsed?.name || host || defaultNameFor(url);
    const room = form.room === NEW_ROOM_KEY ? form.newRoom : form.room === NO_ROOM_KEY ? null : form.room;
    onCreated(createSight({ name, url, code: parsed?.code, room }));
  };

  return (
    <ScrollView contentContainerStyle={styles.page}>
      <PaneHeader title={t(SIGHT_COPY.add)} />
      <View>
        <SectionHeader label={t(ADD_COPY.code)} />
        <InputField
          icon="key"
          accessibilityLabel={t(ADD_COPY.code)}
          placeholder={t(ADD_COPY.codePlaceholder)}
          hint={t(ADD_COPY.codeHint)}
          value={form.code}
          onChangeText={(code) => {
            fill({ code });
            setFault(null);
          }}
          hasTVPreferredFocus={settled}
        />
        <StyledText variant="mono" muted style={styles.examples}>
          {[t(ADD_COPY.examples), ...CODE_EXAMPLES].join('   ')}
        </StyledText>
      </View>
      <View>
        <SectionHeader label={t(ADD_COPY.byAddress)} />
        <View style={styles.rows}>
          <Row>
            <SelectField
              label={t(ADD_COPY.marque)}
              value={SIGHT_MARQUES.find(({ key }) => key === form.brandKey)?.label ?? ''}
              onPress={() => setPicking('brand')}
            />
            <InputField
              label={t(ADD_COPY.host)}
              placeholder="192.168.1.64"
              value={form.host}
              onChangeText={(typed) => {
                fill({ host: typed });
                setFault(null);
              }}
            />
          </Row>
          <Row>
            <InputField
              label={t(ADD_COPY.port)}
              keyboardType="number-pad"
              value={form.port}
              onChangeText={(port) => fill({ port })}
            />
            <InputField
              label={t(ADD_COPY.user)}
              value={form.username}
              onChangeText={(username) => fill({ username })}
            />
          </Row>
          <Row>
            <InputField
              label={t(ADD_COPY.password)}
              secureTextEntry
              value={form.password}
              onChangeText={(password) => fill({ password })}
            />
            <InputField
              label={t(SIGHT_COPY.name)}
              placeholder={parsed?.name ?? host}
              value={form.name}
              onChangeText={(name) => fill({ name })}
            />
          </Row>
        </View>
      </View>
      <View>
        <SectionHeader label={t(SIGHT_COPY.room)} />
        <Row>
          <SelectField label={t(SIGHT_COPY.room)} value={roomLabel ?? form.room} onPress={() => setPicking('room')} />
          {form.room === NEW_ROOM_KEY && (
            <InputField
              label={t(ADD_COPY.newRoomName)}
              value={form.newRoom}
              onChangeText={(newRoom) => fill({ newRoom })}
            />
          )}
        </Row>
      </View>
      <Panel tone="inset">
        <StyledText variant="overline" tKey={ADD_COPY.address} />
        <StyledText variant="mono" muted={url === null} numberOfLines={2} style={styles.address}>
          {url === null ? '—' : maskUrlCreds(url)}
        </StyledText>
        {fault && <StyledText variant="caption" color={colors.error} tKey={ADD_COPY[fault]} />}
      </Panel>
      {/* Whichever field the viewer comes from, saving is first: the other button forgets what was typed. */}
      <TVFocusGuideView autoFocus style={styles.buttons}>
        <Button title={t(SIGHT_COPY.add)} icon="plus" onPress={save} />
        <Button title={t(SIGHT_COPY.back)} variant="secondary" onPress={onClose} />
      </TVFocusGuideView>
      <LoungeSelectLayer
        visible={picking === 'brand'}
        title={t(ADD_COPY.marque)}
        options={SIGHT_MARQUES}
        selectedKey={form.brandKey}
        onSelect={(brandKey) => {
          fill({ brandKey });
          setPicking(null);
        }}
        onClose={() => setPicking(null)}
      />
      <LoungeSelectLayer
        visible={picking === 'room'}
        title={t(SIGHT_COPY.room)}
        options={[
          { key: NO_ROOM_KEY, label: t(SIGHT_COPY.noRoom) },
          ...rooms.map((room) => ({ key: room, label: room })),
          { key: NEW_ROOM_KEY, label: t(ADD_COPY.newRoom) },
        ]}
        selectedKey={form.room}
        onSelect={(room) => {
          fill({ room });
          setPicking(null);
        }}
        onClose={() => setPicking(null)}
      />
    </ScrollView>
  );
}

/** Two cells of one width. */
function Row({ children: [left, right] }: { children: [ReactNode, ReactNode] }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.row}>
      <View style={styles.cell}>{left}</View>
      <View style={styles.cell}>{right}</View>
    </View>
  );
}

function makeStyles({ space }: Palette) {
  return StyleSheet.create({
    page: { gap: space.lg, padding: space.xl, paddingBottom: space.xxl },
    examples: { marginTop: space.sm },
    rows: { gap: space.md },
    row: { flexDirection: 'row', gap: space.xl },
    cell: { flex: 1 },
    address: { marginVertical: space.xs },
    buttons: { flexDirection: 'row', gap: space.md },
  });
}
