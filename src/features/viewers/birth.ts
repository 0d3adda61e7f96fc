import { twoDigits } from '@/foundation';

/** A birth date as it is picked; a part that isn't picked yet is null. */
export interface BirthParts {
  day: number | null;
  month: number | null;
  year: number | null;
}

export type BirthField = keyof BirthParts;
export type BirthIssue = 'invalid' | 'tooOld';

export const NO_BIRTH: BirthParts = { day: null, month: null, year: null };
/** Full years at which a viewer is no longer a child. */
export const JUNIOR_AGE_CAP = 18;

/** A year with a 29 February stands in for one that isn't picked. */
const ANY_YEAR = 2000;

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);
const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month, 0)).getUTCDate();

/** The UTC midnight of the day; null for anything but a day that has come. */
export function readBirth(text: string | null, now = new Date()): Date | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text?.trim() ?? '');
  if (!match) return null;
  const [year = 0, month = 0, day = 0] = match.slice(1).map(Number);
  if (month < 1 || month > 12 || day < 1 || day > daysIn(year, month)) return null;
  const birth = new Date(Date.UTC(year, month - 1, day));
  // The platform takes years below 100 for those of the last century.
  if (birth.getUTCFullYear() !== year) return null;
  return birth > now ? null : birth;
}

function fullYearsSince(birth: Date, now: Date): number {
  const months = now.getUTCMonth() - birth.getUTCMonth();
  const reached = months > 0 || (months === 0 && now.getUTCDate() >= birth.getUTCDate());
  return now.getUTCFullYear() - birth.getUTCFullYear() - (reached ? 0 : 1);
}

export function juniorBirthIssue(text: string, now = new Date()): BirthIssue | null {
  const birth = readBirth(text, now);
  if (!birth) return 'invalid';
  return fullYearsSince(birth, now) >= JUNIOR_AGE_CAP ? 'tooOld' : null;
}

export function splitBirth(text: string | null): BirthParts {
  const birth = readBirth(text);
  return birth ? { day: birth.getUTCDate(), month: birth.getUTCMonth() + 1, year: birth.getUTCFullYear() } : NO_BIRTH;
}

/** Empty until every part is picked. */
export function joinBirth({ day, month, year }: BirthParts): string {
  return day === null || month === null || year === null ? '' : `${year}-${twoDigits(month)}-${twoDigits(day)}`;
}

function birthDays(year: number | null, month: number | null): number[] {
  return upTo(month === null ? 31 : daysIn(year ?? ANY_YEAR, month));
}

/** A day that the new month doesn't have becomes its last one. */
export function setBirthPart(parts: BirthParts, field: BirthField, value: number): BirthParts {
  const next = { ...parts, [field]: value };
  const last = birthDays(next.year, next.month).length;
  return next.day !== null && next.day > last ? { ...next, day: last } : next;
}

export const nextBirthField = (field: BirthField): BirthField => (field === 'day' ? 'month' : 'year');

export function birthChoices(field: BirthField, { year, month }: BirthParts, now = new Date()): number[] {
  if (field === 'day') return birthDays(year, month);
  if (field === 'month') return upTo(12);
  return Array.from({ length: JUNIOR_AGE_CAP + 1 }, (_, index) => now.getUTCFullYear() - index);
}
