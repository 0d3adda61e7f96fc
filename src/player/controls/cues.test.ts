import { expect, test } from 'vitest';
import { installDevice } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import { createQueryAgent } from '@/state/query/agent';
import { cueAt, cuesQuery, cuesUrl, readCues } from './cues';

const FILM = { kind: 'reel', reelId: 1, title: '' } as const;

test('the marks lie beside the master of films and chapters', () => {
  expect(cuesUrl(FILM, 'https://s.test/a/index.M3U8?key=1')).toBe('https://s.test/a/meta.json');
  expect(cuesUrl(FILM, 'https://s.test/a/film.mp4')).toBe(null);
  expect(cuesUrl({ kind: 'station', stationId: 1, title: '' }, 'https://s.test/a/index.m3u8')).toBe(null);
});

test.each([
  ['{"intro": {"start": 0, "end": 90}, "credits": {"start": 100}}', 'intro intro - exit'],
  ['{"intro": {"start": 5}, "credits": {"start": 95, "end": 20}}', '- - - exit'],
  ['{"intro": {"start": 90, "end": 90}, "credits": {"start": 95, "end": 99}}', '- - - -'],
  ['{"intro": {"start": "0", "end": 90}, "credits": 7}', '- - - -'],
  ['null', '- - - -'],
  ['<html>', '- - - -'],
])('%s', (file, offers) => {
  const cues = readCues(file);
  expect([0, 89.9, 90, 100].map((sec) => cueAt(cues, sec, false) ?? '-').join(' ')).toBe(offers);
});

test('the credits lead on to the next chapter', () => {
  expect(cueAt({ intro: null, credits: { start: 10, end: null } }, 10, true)).toBe('next');
});

test('a missing file is asked for once', async () => {
  let asked = 0;
  const send = async () => {
    asked++;
    return fakeReply(404);
  };
  installDevice(fakeDevice({ send }));
  const queries = createQueryAgent();
  for (let visit = 0; visit < 2; visit++) {
    expect(await queries.fetchQuery(cuesQuery('https://s.test/a/meta.json'))).toEqual({ intro: null, credits: null });
  }
  expect(asked).toBe(1);
});
