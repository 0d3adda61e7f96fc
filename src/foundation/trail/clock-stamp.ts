import { twoDigits } from '../two-digits';

/** Local time with milliseconds. */
export function clockStamp(ms: number): string {
  const date = new Date(ms);
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  return `${time}.${`${date.getMilliseconds()}`.padStart(3, '0')}`;
}
