import { twoDigits } from './two-digits';

/** The device's calendar day of a moment, such as "2026-03-07". */
export function localDayKey(moment: number | Date): string {
  const date = new Date(moment);
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}
