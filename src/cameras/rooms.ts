import type { Sight } from './sights.types';

/** The cameras of one room; null for those in no room. */
export interface SightRoomGroup {
  room: string | null;
  sights: readonly Sight[];
}

export function normalizeRoom(name: unknown): string | null {
  return (typeof name === 'string' && name.trim().replace(/\s+/g, ' ')) || null;
}

const fold = (room: string) => room.toLocaleLowerCase();

const byAge = (sights: readonly Sight[]) => [...sights].sort((one, other) => one.addedAt - other.addedAt);

/** Rooms in the order of their first camera and as that one writes them; the cameras in no room come last. */
export function groupSightsByRoom(sights: readonly Sight[]): readonly SightRoomGroup[] {
  const rooms = new Map<string, { room: string; sights: Sight[] }>();
  const roomless: Sight[] = [];
  for (const sight of byAge(sights)) {
    const room = normalizeRoom(sight.room);
    if (room === null) {
      roomless.push(sight);
      continue;
    }
    const group = rooms.get(fold(room));
    if (group) group.sights.push(sight);
    else rooms.set(fold(room), { room, sights: [sight] });
  }
  return [...rooms.values(), ...(roomless.length > 0 ? [{ room: null, sights: roomless }] : [])];
}

export function listRooms(sights: readonly Sight[]): readonly string[] {
  return groupSightsByRoom(sights).flatMap(({ room }) => (room === null ? [] : [room]));
}

/** Two keys in a list of rooms. No room can have such a name: theirs never begin with a blank. */
export const NO_ROOM_KEY = ' none';
export const NEW_ROOM_KEY = ' new';

/** What a list offers: no room first, then the rooms, and at the end a new one where `fresh` has a label for it. */
export function roomChoices(rooms: readonly string[], { none, fresh }: { none: string; fresh?: string }) {
  return [
    { key: NO_ROOM_KEY, label: none },
    ...rooms.map((room) => ({ key: room, label: room })),
    ...(fresh === undefined ? [] : [{ key: NEW_ROOM_KEY, label: fresh }]),
  ];
}

/** The room of a choice; `typed` is the name of a new one. */
export function chosenRoom(key: string, typed = ''): string | null {
  if (key === NEW_ROOM_KEY) return normalizeRoom(typed);
  return key === NO_ROOM_KEY ? null : key;
}

/** How a room is written for a camera that enters it: as the cameras write it that are in it already. */
export function canonicalRoom(sights: readonly Sight[], name: unknown): string | null {
  const room = normalizeRoom(name);
  if (room === null) return null;
  return listRooms(sights).find((known) => fold(known) === fold(room)) ?? room;
}

export function sightsInRoom(sights: readonly Sight[], name: string | null): readonly Sight[] {
  const wanted = normalizeRoom(name);
  return byAge(sights).filter((sight) => {
    const room = normalizeRoom(sight.room);
    return room === null || wanted === null ? room === wanted : fold(room) === fold(wanted);
  });
}
