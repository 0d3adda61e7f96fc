import * as z from 'zod/mini';
import { isRecord, keyFor, listIn, textIn, trimmedIn } from '@/foundation';
import type { Emblem, EmblemShelf, RecruitOffer, Viewer, ViewerKind, ViewerSettings } from './records.types';

export const KEY = {
  number: 'zkcawkxror',
  newEmblem: 'zkxiuonlsj',
  emblemId: 'zk4hc7jk1f',
  born: 'zkdjfsywdm',
  language: 'zkdlzkqem4',
  languages: 'zkfsm10b8a',
  eventShelves: 'zkzpb3gvnt',
  liveShelves: 'zk4w6g3ylq',
  reelShelves: 'zku20nbdx1',
  audioFilter: 'zkelpsnx9r',
  liveAutostart: 'zkf0bduke7',
  recruit: 'zkuywnnuoa',
} as const;

export const ROUTE = {
  roster: 'zedukpom2m',
  single: 'ze3nv9tego',
  settings: 'zepj0h35cz',
  emblems: 'ze03rlt0a9',
} as const;

const JUNIOR_WIRE = 'kids';
const GROWN_WIRE = 'regular';

export const WireRow = z.record(z.string(), z.unknown());

type Row = z.infer<typeof WireRow>;

const plainNumberIn = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;

export const kindFromWire = (type: string | null): ViewerKind =>
  type?.trim().toLowerCase() === JUNIOR_WIRE ? 'junior' : 'grown';
export const kindToWire = (kind: ViewerKind): string => (kind === 'junior' ? JUNIOR_WIRE : GROWN_WIRE);

function readRecruit(row: Row): RecruitOffer {
  return { active: row.active === true, days: plainNumberIn(row.days_count) ?? 0 };
}

function readSettings(row: Row): ViewerSettings {
  const recruit = row[KEY.recruit];
  return {
    language: textIn(row[KEY.language]),
    languages: listIn(row[KEY.languages], textIn),
    eventShelves: listIn(row[KEY.eventShelves], plainNumberIn),
    liveShelves: listIn(row[KEY.liveShelves], plainNumberIn),
    reelShelves: listIn(row[KEY.reelShelves], plainNumberIn),
    audioFilter: row[KEY.audioFilter] === true,
    liveAutostart: row[KEY.liveAutostart] === true,
    recruit: isRecord(recruit) ? readRecruit(recruit) : null,
  };
}

/** Null for a row without a number. */
export function toViewer(row: Row): Viewer | null {
  const number = plainNumberIn(row[KEY.number]);
  if (number === null) return null;
  const given = row[KEY.newEmblem];
  const emblem = isRecord(given) ? given : {};
  return {
    number,
    name: textIn(row.name) ?? '',
    kind: kindFromWire(textIn(row.type)),
    born: trimmedIn(row[KEY.born]),
    emblemId: plainNumberIn(emblem.id),
    emblemUrl: trimmedIn(emblem.url) ?? trimmedIn(row.avatar),
    settings: isRecord(row.settings) ? readSettings(row.settings) : null,
  };
}

function readEmblem(entry: unknown): Emblem | null {
  if (!isRecord(entry)) return null;
  const id = plainNumberIn(entry.id);
  const url = trimmedIn(entry.url);
  return id === null || url === null ? null : { id, url };
}

/** Null for a row without an id. */
export function toEmblemShelf(row: Row): EmblemShelf | null {
  const id = plainNumberIn(row.id);
  if (id === null) return null;
  const emblems = isRecord(row.avatars) ? listIn(row.avatars.data, readEmblem) : [];
  return { id, title: textIn(row.name) ?? '', weight: plainNumberIn(row.weight) ?? 0, emblems };
}

/** Settings are written whole. */
export function settingsPayload(settings: Partial<ViewerSettings>): Record<string, unknown> {
  return {
    [keyFor(KEY.language)]: settings.language ?? null,
    [keyFor(KEY.languages)]: settings.languages ?? null,
    [keyFor(KEY.eventShelves)]: settings.eventShelves ?? null,
    [keyFor(KEY.liveShelves)]: settings.liveShelves ?? null,
    [keyFor(KEY.reelShelves)]: settings.reelShelves ?? null,
    [keyFor(KEY.audioFilter)]: settings.audioFilter ?? false,
    [keyFor(KEY.liveAutostart)]: settings.liveAutostart ?? false,
  };
}
