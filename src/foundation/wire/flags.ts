import { makeBell } from '../bell';
import { isRecord } from '../is-record';

let flags: ReadonlyMap<string, boolean> = new Map();
const bell = makeBell();

/** On or off, however the service wrote it. */
export function flagFrom(value: unknown): boolean {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value !== 0;
  return typeof value === 'string' && ['true', '1', 'yes', 'on'].includes(value.trim().toLowerCase());
}

/** Replaces all flags; names that the section lacks are off. */
export function takeFlags(section: unknown): void {
  if (!isRecord(section)) return;
  const next = new Map(Object.entries(section).map(([name, value]) => [name, flagFrom(value)]));
  const same = next.size === flags.size && [...next].every(([name, on]) => flags.get(name) === on);
  flags = next;
  if (!same) bell.ring();
}

export function flagOn(name: string): boolean {
  return flags.get(name) === true;
}

export const watchFlags = bell.listen;
