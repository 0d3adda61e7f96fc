import { expect, test } from 'vitest';
import { airingRangeText, airingTimes, clockLabel, onNowLine } from './airing-texts';
import { airingProgress, liveAiring, nextBoundary, nowAndNext, stationDay, upcomingAcross } from './airings';
import type { Airing } from './records.types';

const airing = (title: string, startsAt: number | null, endsAt: number | null): Airing => ({
  title,
  about: null,
  still: null,
  startsAt,
  endsAt,
  rerunId: null,
});
const [a, b, c, open] = [airing('a', 10, 20), airing('b', 30, 40), airing('c', 40, 60), airing('open', 5, null)];
const day = [open, a, b, c];

test('what is on, what follows it and how far it is', () => {
  expect([5, 12, 25, 40, 99].map((now) => liveAiring(day, now)?.title)).toEqual(['open', 'a', 'a', 'c', 'c']);
  expect(nowAndNext(day, 15)).toEqual({ now: a, next: b, progress: 0.5 });
  expect(nowAndNext(day, 25)).toEqual({ now: a, next: b, progress: 1 });
  expect(nowAndNext(day, 1)).toEqual({ now: null, next: open, progress: null });
  expect([nowAndNext(day, 50).next, nowAndNext([], 50).next]).toEqual([null, null]);
  expect([airingProgress(airing('', 10, 10), 10), airingProgress(open, 10)]).toEqual([null, null]);
  expect([nextBoundary(day, 20), nextBoundary(day, 60)]).toEqual([30, null]);
});

test('a day goes on from the present', () => {
  expect(stationDay(day, 15)).toEqual({ onNow: a, upNext: [b, c] });
  expect(stationDay(day, 25)).toEqual({ onNow: null, upNext: [b, c] });
  const stations = [{ airings: [b, c] }, { airings: [a, b, airing('?', null, 99)] }];
  const titles = (now: number) => upcomingAcross(stations, now).map((one) => one.airing.title);
  expect([titles(20).join(' '), titles(21).join(' ')]).toEqual(['a b b c', 'b b c']);
});

test('a line tells title and times', () => {
  const at = (hour: number, minute: number) => new Date(2024, 2, 5, hour, minute).getTime();
  const film = airing(' Film ', at(9, 5), at(23, 0));
  expect([clockLabel(null), clockLabel(Number.NaN), clockLabel(at(0, 7))]).toEqual(['--:--', '--:--', '00:07']);
  expect([airingRangeText(airingTimes(film)), airingRangeText(airingTimes({ ...film, endsAt: null }))]).toEqual([
    '09:05 – 23:00',
    '09:05',
  ]);
  expect([
    onNowLine(film, 'Nothing listed'),
    onNowLine({ ...film, endsAt: null }, 'Nothing listed'),
    onNowLine({ ...film, title: ' ', startsAt: null }, 'Nothing listed'),
    onNowLine(null, 'Nothing listed'),
  ]).toEqual(['Film · 09:05 – 23:00', 'Film · 09:05 – --:--', 'Nothing listed', 'Nothing listed']);
});
