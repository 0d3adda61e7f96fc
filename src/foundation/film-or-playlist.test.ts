import { expect, test } from 'vitest';
import { isFilmUrl, isPlaylistUrl } from './film-or-playlist';

test.each([
  ['https://play.test/film/master.m3u8', 'playlist'],
  ['https://play.test/film/MASTER.M3U8?key=a/b', 'playlist'],
  ['https://play.test/live/index.m3u8#now', 'playlist'],
  ['https://play.test/get?name=master.m3u8', 'playlist'],
  ['https://play.test/film/7.mp4?key=1', 'film'],
  ['https://play.test/film/7.m3u8.mp4', 'film'],
  ['https://play.test/film/7.m3u8x', null],
  ['https://play.test/m3u8/7', null],
  ['https://play.test/get?name=7.mp4', null],
])('%s tells that it leads to: %s', (url, kind) => {
  expect([isPlaylistUrl(url), isFilmUrl(url)]).toEqual([kind === 'playlist', kind === 'film']);
});
