import { useTexts } from '@/foundation';
import { LoungeSelectLayer } from '@/lounge';
import { SIGHT_COPY, VIEW_COPY } from '../copy';
import { setSightRoom, updateSightPrefs, useSights } from '../ledger';
import { canonicalRoom, chosenRoom, listRooms, NO_ROOM_KEY, roomChoices } from '../rooms';
import { engineChoices, zoneChoices } from '../sight-choices';
import type { Sight, SightEngine } from '../sights.types';

export type SightPick = 'room' | 'timezone' | 'engine';

interface SightPickersProps {
  camera: Sight;
  pick: SightPick | null;
  onClose: () => void;
}

/** What can be chosen for a camera; each choice holds at once. */
export function SightPickers({ camera: { id, room, settings }, pick, onClose }: SightPickersProps) {
  const t = useTexts();
  const { cameras } = useSights();
  const take = (choose: (key: string) => void) => (key: string) => {
    choose(key);
    onClose();
  };
  return (
    <>
      <LoungeSelectLayer
        visible={pick === 'timezone'}
        title={t(VIEW_COPY.timezone)}
        options={zoneChoices(t)}
        selectedKey={settings.timezone}
        onSelect={take((timezone) => updateSightPrefs(id, { timezone }))}
        onClose={onClose}
      />
      <LoungeSelectLayer
        visible={pick === 'engine'}
        title={t(VIEW_COPY.engine)}
        options={engineChoices(t)}
        selectedKey={settings.engine}
        onSelect={take((engine) => updateSightPrefs(id, { engine: engine as SightEngine }))}
        onClose={onClose}
      />
      <LoungeSelectLayer
        visible={pick === 'room'}
        title={t(SIGHT_COPY.room)}
        options={roomChoices(listRooms(cameras), { none: t(SIGHT_COPY.noRoom) })}
        selectedKey={canonicalRoom(cameras, room) ?? NO_ROOM_KEY}
        onSelect={take((key) => setSightRoom(id, chosenRoom(key)))}
        onClose={onClose}
      />
    </>
  );
}
