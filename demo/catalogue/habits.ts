import { freshMemory, type ViewerMemory } from '../memory.ts';
import { reelById, reelCategories, sagaById, sagaCategories } from './titles.ts';

const HOUR = 3600;
/** How far the films were watched. */
const SHARES = [0.35, 0.72, 0.12, 0.95, 0.5, 0.2];

/** What a viewer who has been here for some weeks has watched and pinned, so that the first page isn't bare. */
export function habits(): ViewerMemory {
  const memory = freshMemory();
  const now = Math.floor(Date.now() / 1000);
  const films = reelCategories[0]?.ids ?? [];
  const series = sagaCategories[0]?.ids ?? [];

  films.slice(4, 10).forEach((id, place) => {
    const seconds = Math.floor((reelById.get(id)?.minutes ?? 0) * 60 * (SHARES[place] ?? 0.5));
    memory.reels.set(id, { seconds, watched: place === 3, at: now - (place * 31 + 5) * HOUR });
  });
  series.slice(2, 6).forEach((id, place) => {
    const chapters = (sagaById.get(id)?.seasons.flat() ?? []).slice(0, 3 + place * 2);
    const marks = chapters.map(({ season, episode, minutes }, number) => {
      const last = number === chapters.length - 1;
      const at = now - ((place * 2 + 1) * 26 + (chapters.length - number)) * HOUR;
      return [
        `${season}:${episode}`,
        { season, episode, seconds: last ? minutes * 24 : 0, watched: !last, at },
      ] as const;
    });
    memory.sagas.set(id, new Map(marks));
  });
  ['103', '107', '119', '101', '130'].forEach((id, place) => {
    memory.stations.set(id, now - (place * 9 + 1) * HOUR);
  });

  const pin = (kind: keyof ViewerMemory['pins'], ids: readonly string[]) => {
    ids.forEach((id, place) => {
      memory.pins[kind].set(id, now - (place + 1) * 20 * HOUR);
    });
  };
  pin('reel', films.slice(10, 18));
  pin('saga', series.slice(0, 7));
  pin('station', ['101', '107', '113', '118', '124']);
  return memory;
}
