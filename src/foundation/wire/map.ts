import { z } from 'zod';
import { WireGapFault } from './faults';
import { takeFlags } from './flags';

/** Tokens to the service's own names, section by section. */
export interface WireMaps {
  endpoints?: Record<string, string>;
  keys?: Record<string, string>;
  values?: Record<string, string>;
  flags?: Record<string, unknown>;
  reportLabels?: Record<string, string>;
}

const SECTIONS = ['endpoints', 'keys', 'values', 'reportLabels'] as const;
const VALUE_TOKEN = /^zv[a-z0-9]{8}$/;

type Section = (typeof SECTIONS)[number];
type Names = ReadonlyMap<string, string>;

const NONE: Names = new Map();
const names: Record<Section, Names> = { endpoints: NONE, keys: NONE, values: NONE, reportLabels: NONE };
let tokenOfKey: Names = NONE;
let tokenOfValue: Names = NONE;

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function readSection(section: Record<string, unknown>): Names {
  return new Map(Object.entries(section).filter((entry): entry is [string, string] => typeof entry[1] === 'string'));
}

const flipped = (map: Names): Names => new Map([...map].map(([token, name]) => [name, token]));

/** Replaces the sections that the maps carry and keeps the others. */
export function adoptLexicon(maps: unknown): void {
  if (!isRecord(maps)) return;
  for (const section of SECTIONS) {
    const given = maps[section];
    if (isRecord(given)) names[section] = readSection(given);
  }
  if (isRecord(maps.keys)) tokenOfKey = flipped(names.keys);
  if (isRecord(maps.values)) tokenOfValue = flipped(names.values);
  if (isRecord(maps.flags)) takeFlags(maps.flags);
}

function lookUp(section: Section, token: string): string {
  const name = names[section].get(token);
  if (name === undefined) throw new WireGapFault(token);
  return name;
}

/** The route's path with its parts, each one segment and encoded already. */
export function endpointFor(token: string, ...parts: (string | number)[]): string {
  return [lookUp('endpoints', token), ...parts].join('/');
}

export function keyFor(token: string): string {
  return lookUp('keys', token);
}

/** Plain words pass both ways: only what looks like a token can be unknown. */
export function valueFor(token: string): string {
  return VALUE_TOKEN.test(token) ? lookUp('values', token) : token;
}

export function valueToken(value: string): string {
  return tokenOfValue.get(value) ?? value;
}

export function labelFor(token: string): string | null {
  return names.reportLabels.get(token) ?? null;
}

/** A copy in which known field names are also found under their tokens, at every depth. */
export function tokenizeKeys(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(tokenizeKeys);
  if (!isRecord(value)) return value;
  const members: [string, unknown][] = [];
  for (const [name, member] of Object.entries(value)) {
    const walked = tokenizeKeys(member);
    members.push([name, walked]);
    const token = tokenOfKey.get(name);
    if (token !== undefined) members.push([token, walked]);
  }
  return Object.fromEntries(members);
}

/** Free-form objects, such as texts by language, without the tokens that `tokenizeKeys` added. */
export function dropTokenMembers<T>(value: T): T {
  if (Array.isArray(value)) return value.map(dropTokenMembers) as T;
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !names.keys.has(name))
      .map(([name, member]) => [name, dropTokenMembers(member)]),
  ) as T;
}

/** A reply whose "data" fits, is null or is missing. */
export function replyShell<Data extends z.ZodType>(wire: Data) {
  return z.looseObject({ data: wire.nullish() });
}

export function issuesLine(error: unknown): string {
  const issues = (error as { issues?: readonly { path?: readonly PropertyKey[]; message?: string }[] } | null)?.issues;
  if (!Array.isArray(issues)) return 'unreadable';
  return issues.map(({ path, message }) => `${path?.map(String).join('.') || '(root)'}: ${message ?? ''}`).join('; ');
}
