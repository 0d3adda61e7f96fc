import { useTexts } from '@/foundation';
import { LoungeSelectLayer } from '@/lounge';
import { SIGHT_COPY, VIEW_COPY } from '../copy';
import { setSightRoom, updateSightPrefs, useSights } from '../ledger';
import { listRooms } from '../rooms';
import { SIGHT_TIMEZONES } from '../sight-records';
import type { Sight, SightEngine } from '../sights.types';

export type SightPick = 'room' | 'timezone' | 'engine';

/** No room can have this name: theirs never begin with a blank. */
export const NO_ROOM_KEY = ' none';
const ENGINES: readonly SightEngine[] = ['auto', 'native', 'vlc'];

export function useEngineLabel(): (engine: SightEngine) => string {
  const t = useTexts();
  // What was received may name an engine of another release.
  return (engine) => t(VIEW_COPY[ENGINES.includes(engine) ? engine : 'auto']);
}

export function useTimezoneLabel(): (zone: string) => string {
  const t = useTexts();
  return (zone) => zone || t(VIEW_COPY.ownZone);
}

interface SightPickersProps {
  camera: Sight;
  pick: SightPick | null;
  onClose: () => void;
}

/** What can be chosen for a camera; each choice holds at once. */
export function SightPickers({ camera: { id, room, settings }, pick, onClose }: SightPickersProps) {
  const t = useTexts();
  const { cameras } = useSights();
  const engineLabel = useEngineLabel();
  const zoneLabel = useTimezoneLabel();
  const take = (choose: (key: string) => void) => (key: string) => {
    choose(key);
    onClose();
  };
  return (
    <>
      <LoungeSelectLayer
        visible={pick === 'timezone'}
        title={t(VIEW_COPY.timezone)}
        options={SIGHT_TIMEZONES.map((zone) => ({ key: zone, label: zoneLabel(zone) }))}
        selectedKey={settings.timezone}
        onSelect={take((timezone) => updateSightPrefs(id, { timezone }))}
        onClose={onClose}
      />
      <LoungeSelectLayer
        visible={pick === 'engine'}
        title={t(VIEW_COPY.engine)}
        options={ENGINES.map((engine) => ({ key: engine, label: engineLabel(engine) }))}
        selectedKey={settings.engine}
        onSelect={take((engine) => updateSightPrefs(id, { engine: engine as SightEngine }))}
        onClose={onClose}
      />
      <LoungeSelectLayer
        visible={pick === 'room'}
        title={t(SIGHT_COPY.room)}
        options={[
          { key: NO_ROOM_KEY, label: t(SIGHT_COPY.noRoom) },
          ...listRooms(cameras).map((name) => ({ key: name, label: name })),
        ]}
        selectedKey={room ?? NO_ROOM_KEY}
        onSelect={take((key) => setSightRoom(id, key === NO_ROOM_KEY ? null : key))}
        onClose={onClose}
      />
    </>
  );
}
