import { afterEach, expect, test } from 'vitest';
import {
  captionDelayText,
  captionFontSize,
  captionLift,
  captionSize,
  preferredScript,
  recallCaptionDelay,
  rememberCaptionDelay,
  scriptOptions,
  scriptPick,
  scriptRank,
  scriptSample,
  shownScript,
  stepCaptionDelay,
  stepCaptionSize,
} from './captions';

afterEach(() => {
  rememberCaptionDelay(0);
});

const track = (index: number, title: string | null, language: string | null = null, selected = false) => ({
  index,
  title,
  language,
  selected,
});

test('plain captions are preferred to those for the hard of hearing, and both to forced ones', () => {
  const ranks = [
    'English',
    null,
    'Accessible',
    'English CC',
    'For the hearing-impaired',
    'Closed Captions',
    'Forced SDH',
  ].map(scriptRank);
  expect(ranks).toEqual([0, 0, 0, 1, 1, 1, 2]);
  const options = scriptOptions([
    track(4, 'English forced'),
    track(7, 'English SDH', 'en'),
    track(2, 'English'),
    track(3, 'English'),
    track(9, null, 'fr'),
  ]);
  expect(preferredScript(options, 'English', false)).toBe(2);
  expect(preferredScript(options.slice(0, 2), 'eng', false)).toBe(7);
  expect(preferredScript(options, 'fr', false)).toBe(9);
  expect(preferredScript(options, 'fr', true)).toBeNull();
  expect(preferredScript(options, 'und', false)).toBeNull();
});

test.each([
  ['off, though some are preferred', 'off', 2, true, { type: 'disabled' }, 'off'],
  ['the chosen ones', 5, 2, false, { type: 'index', value: 5 }, 5],
  ['the preferred ones, once it plays', null, 2, true, { type: 'index', value: 2 }, 2],
  ['none, once it plays without any', null, null, true, { type: 'disabled' }, 'off'],
  ['the engine’s own until then', null, 2, false, undefined, 8],
] as const)('captions: %s', (_, choice, preferred, started, told, shown) => {
  const tracks = [track(2, null), track(8, null, null, true)];
  expect(scriptPick(choice, preferred, started)).toEqual(told);
  expect(shownScript(choice, preferred, started, tracks)).toBe(shown);
});

test('captions are tried in the language of the viewer, however that is written, or in any', () => {
  const renditions = [
    { language: 'en', uri: null },
    { language: 'fr', uri: 'https://a.test/fr.m3u8' },
    { language: 'eng', uri: 'https://a.test/en.m3u8' },
  ];
  expect(scriptSample(renditions, 'English')).toBe('https://a.test/en.m3u8');
  expect(scriptSample(renditions, 'ru')).toBe('https://a.test/fr.m3u8');
  expect(scriptSample(renditions, 'und')).toBeNull();
});

test('captions have one of the sizes, grow with a television and stand above its edge', () => {
  expect([15, 20].map(captionSize)).toEqual([18, 20]);
  expect([stepCaptionSize(15, 1), stepCaptionSize(32, 1), stepCaptionSize(12, -1)]).toEqual([20, 32, 12]);
  const window = { width: 960, height: 540 };
  expect([12, 18, 32].map((size) => captionFontSize(size, { tv: true, ...window }))).toEqual([17, 25, 44]);
  expect(captionFontSize(18, { tv: false, ...window })).toBe(18);
  expect(captionFontSize(18, { tv: true, width: 0, height: 0 })).toBe(18);
  expect(captionLift(960, 540, 2)).toBe(43);
});

test('the delay goes in quarters of a second, ten seconds at most, and lasts', () => {
  const steps = [
    [0, -1],
    [9.9, 1],
    [0.1, 1],
    [-0.25, 1],
    [Number.NaN, 1],
  ] as const;
  expect(steps.map(([delay, direction]) => stepCaptionDelay(delay, direction))).toEqual([-0.25, 10, 0.25, 0, 0]);
  expect([0, 0.25, 2, -1.5].map(captionDelayText)).toEqual(['0', '+0.25', '+2', '\u22121.5']);
  expect(rememberCaptionDelay(12)).toBe(10);
  expect(recallCaptionDelay()).toBe(10);
});
