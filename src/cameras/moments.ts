import { momentMs } from '@/state';

/** A moment that a calendar holds. Writing out any other one ends the page that tries. */
export const isMoment = (value: unknown): value is number => typeof value === 'number' && momentMs(value) !== null;
