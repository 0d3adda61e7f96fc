import type { Reel, Saga } from './catalogue/titles.ts';
import { picture } from './hosts.ts';
import type { ChapterMark, Mark, ViewerMemory } from './memory.ts';

/** Records as they travel. The client drops a row in which one field has another type than it expects. */
export type Row = Record<string, unknown>;

function artwork(id: string): Row {
  return {
    poster: picture(`poster/${id}.svg`),
    banner: picture(`banner/${id}.svg`),
    fanart: picture(`backdrop/${id}.svg`),
  };
}

function metaRow(title: Reel | Saga): Row {
  return {
    ...artwork(title.id),
    year: title.year,
    plot: title.plot,
    cast: title.cast.join(', '),
    director: title.director,
    writer: title.writer,
    company: title.company,
    mppa: title.ageRating,
    rank: title.score,
    votes: title.votes,
    genre_names: title.genres.join(', '),
  };
}

function titleRow(title: Reel | Saga, memory: ViewerMemory): Row {
  return {
    title_id: title.id,
    title: title.title,
    languages: title.languages,
    in_my_list: memory.pins[title.kind].has(title.id),
    trailer_refs: title.trailer === null ? [] : [{ id: title.trailer }],
    rating: memory.ratings.get(title.id) ?? null,
  };
}

/** How far a film or a match was watched. */
export function historyRow(mark: Mark | undefined): Row | null {
  if (!mark) return null;
  const { seconds, watched, at } = mark;
  return { last_watched_at: at, data: { seconds, watched, last_watched_at: at } };
}

export function reelRow(reel: Reel, memory: ViewerMemory): Row {
  return {
    ...titleRow(reel, memory),
    type: 'film',
    meta: { ...metaRow(reel), runtime: `PT${Math.floor(reel.minutes / 60)}H${reel.minutes % 60}M` },
    history: historyRow(memory.reels.get(reel.id)),
  };
}

function chapterMarkRow(mark: ChapterMark): Row {
  return {
    in_season: mark.season,
    episode_number: mark.episode,
    seconds: mark.seconds,
    watched: mark.watched,
    seems_watched: false,
    last_watched_at: mark.at,
  };
}

export function latestMark(marks: Map<string, ChapterMark> | undefined): ChapterMark | null {
  let latest: ChapterMark | null = null;
  // Marks are put back at the end when they change, so the later of two in the same second is the newer.
  for (const mark of marks?.values() ?? []) if (!latest || mark.at >= latest.at) latest = mark;
  return latest;
}

/** In lists a series carries its chapters only when something of it was played; "whole" adds their texts and stills. */
export function sagaRow(saga: Saga, memory: ViewerMemory, whole: boolean): Row {
  const marks = memory.sagas.get(saga.id);
  const recent = latestMark(marks);
  const chapters = saga.seasons.map((season, place) => ({
    season_number: place + 1,
    episodes: season.map((chapter) => ({
      in_season: chapter.season,
      episode_number: chapter.episode,
      duration: chapter.minutes,
      ...(whole && {
        title: chapter.title,
        plot: chapter.plot,
        released: chapter.released,
        screenshot: picture(`still/${saga.id}-${chapter.season}-${chapter.episode}.svg`),
      }),
    })),
  }));
  return {
    ...titleRow(saga, memory),
    type: 'show',
    meta: {
      ...metaRow(saga),
      creator: saga.creator,
      network: saga.network,
      season_numbers: saga.seasons.map((_, place) => place + 1),
      episode_counts: saga.seasons.map((season) => season.length),
    },
    ...((whole || recent) && { season_list: chapters }),
    history:
      marks && recent
        ? {
            last_watched_at: recent.at,
            data: Object.fromEntries([...marks].map(([key, mark]) => [key, chapterMarkRow(mark)])),
            recent: chapterMarkRow(recent),
          }
        : null,
  };
}
