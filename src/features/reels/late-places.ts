import { useEffect } from 'react';
import { AppState } from 'react-native';
import { isRecord, StatusFault, type WireAgent } from '@/foundation';
import {
  createPersistedStore,
  type QueryClient,
  refreshShared,
  useDeps,
  useIsUnplugged,
  useQueryClient,
} from '@/state';
import { fetchReelDetail, fetchSagaDetail, saveChapterPosition, saveReelPosition } from './detail-requests';
import type { TitleRecord } from './records.types';
import { chapterKey } from './watch-marks';

/** A paused engine still tells of the last moment that it played. */
const SAME_PLACE_SEC = 2;
const GONE = 404;

/** Where a viewer is in a film, or in a chapter of a series. */
export interface Place {
  id: string;
  chapter: { arc: number; chapter: number } | null;
  seconds: number;
  finished: boolean;
}

interface PlaceOwner {
  /** The account's user name. */
  holder: string;
  viewer: number | null;
}

interface LatePlace extends Place, PlaceOwner {
  /** The second that the service held before. Another one there now is another device's, and newer. */
  known: number;
}

const isLate = (value: unknown): value is LatePlace =>
  isRecord(value) && typeof value.id === 'string' && typeof value.holder === 'string' && isRecord(value.chapter ?? {});

/** Places that the service hasn't taken, one for each title or chapter. */
const latePlaces = createPersistedStore<readonly LatePlace[]>({
  key: '@tarn/late-places',
  initial: [],
  revive: (stored) => (Array.isArray(stored) ? stored.filter(isLate) : []),
  merge: (stored, current) => [...stored.filter((one) => !current.some((other) => sameSpot(one, other))), ...current],
});

const spotOf = ({ holder, viewer, id, chapter }: Pick<LatePlace, 'holder' | 'viewer' | 'id' | 'chapter'>) =>
  JSON.stringify([holder, viewer, id, chapter?.arc, chapter?.chapter]);
const sameSpot = (one: Parameters<typeof spotOf>[0], other: Parameters<typeof spotOf>[0]) =>
  spotOf(one) === spotOf(other);

export function secondsAt(detail: TitleRecord | null | undefined, chapter: Place['chapter']): number {
  if (detail?.kind === 'reel') return detail.resume?.seconds ?? 0;
  return (chapter && detail?.marks[chapterKey(chapter.arc, chapter.chapter)]?.seconds) ?? 0;
}

const fetchTitle = (agent: WireAgent, id: string, chapter: Place['chapter']): Promise<TitleRecord | null> =>
  chapter ? fetchSagaDetail(agent, id) : fetchReelDetail(agent, id);

export async function savePlace(agent: WireAgent, { id, chapter, seconds, finished }: Place): Promise<void> {
  if (chapter) await saveChapterPosition(agent, id, { ...chapter, seconds, finished });
  else await saveReelPosition(agent, id, seconds);
}

interface PlaceKeeper {
  save: (place: Place) => Promise<void>;
  /** The service hasn't taken the last place yet. */
  waits: (id: string, chapter: Place['chapter']) => boolean;
  /** The second up to which another device has gone on since the last save. */
  further: (id: string, chapter: Place['chapter']) => Promise<number | null>;
}

/** Saves the places of one showing; what the service doesn't take waits on the device. */
export function keepPlaces(agent: WireAgent, owner: PlaceOwner, served: number): PlaceKeeper {
  let known = served;
  /** What the service holds: the place told last, and one of another device from which this one has gone on. */
  let held: Pick<Place, 'seconds' | 'finished'>[] = [];
  let here = served;
  return {
    waits: (id, chapter) => latePlaces.get().some((one) => sameSpot(one, { id, chapter, ...owner })),
    async save(place) {
      // Told again as a paused film is left, it would undo what another device has told since.
      const isPlace = ({ seconds, finished }: (typeof held)[number]) =>
        finished === place.finished && Math.abs(seconds - place.seconds) <= SAME_PLACE_SEC;
      if (held.some(isPlace)) {
        // The report as it is left may come a second further on than the one as it was paused.
        held.push(place);
        return;
      }
      here = place.seconds;
      const isHere = (one: LatePlace) => sameSpot(one, { ...place, ...owner });
      const waiting = latePlaces.get().find(isHere);
      try {
        await savePlace(agent, place);
        held = [place];
        known = place.seconds;
        if (waiting) latePlaces.set((places) => places.filter((one) => !isHere(one)));
      } catch (fault) {
        const late = { ...place, ...owner, known: waiting?.known ?? known };
        held = [];
        latePlaces.set((places) => [...places.filter((one) => !isHere(one)), late]);
        throw fault;
      }
    },
    async further(id, chapter) {
      const seconds = secondsAt(await fetchTitle(agent, id, chapter), chapter);
      if (seconds === known || seconds <= here) return null;
      held.push({ seconds, finished: false });
      return seconds;
    },
  };
}

/** Sends what waits for whom `holder` names, unless another device has gone on with the title since. */
export async function deliverPlaces(
  agent: WireAgent,
  cache: QueryClient,
  holder: () => string | undefined,
): Promise<void> {
  await latePlaces.ready();
  const account = holder();
  const own = latePlaces.get().filter((place) => place.holder === account);
  for (const place of own) {
    const speaker = agent.asViewer(place.viewer);
    try {
      const detail = await fetchTitle(speaker, place.id, place.chapter);
      // Somebody else's sign-in would carry it now.
      if (holder() !== account) return;
      // The player may have saved a newer one meanwhile.
      if (!latePlaces.get().includes(place)) continue;
      if (detail && secondsAt(detail, place.chapter) === place.known) await savePlace(speaker, place);
    } catch (fault) {
      // A title that is gone needs no place. What fails otherwise waits for the next time, and holds up no other one.
      if (!(fault instanceof StatusFault && fault.status === GONE)) continue;
    }
    latePlaces.set((places) => places.filter((one) => one !== place));
  }
  if (own.some((place) => !latePlaces.get().includes(place))) await refreshShared(cache);
}

/** When somebody has signed in, and whenever the line is back or the application comes to the front. */
export function useLatePlaces(): void {
  const { client, session } = useDeps();
  const cache = useQueryClient();
  const unplugged = useIsUnplugged();
  useEffect(() => {
    if (unplugged) return undefined;
    const deliver = () => void deliverPlaces(client, cache, () => session.snapshot().pass?.username);
    deliver();
    const front = AppState.addEventListener('change', (state) => state === 'active' && deliver());
    return () => front.remove();
  }, [client, cache, session, unplugged]);
}
