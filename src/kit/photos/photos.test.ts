import { afterEach, expect, test } from 'vitest';
import { CappedMemo } from './capped-memo';
import { anchorPhotoUrl, backdropPhotoUrl, configurePhotoScale, sizedPhotoUrl } from './photo-address';
import { prefetchSpan, RailPrefetch } from './rail-prefetch';

const own = {
  isResizableHost: (host: string) => host === 'img.test',
  resolveStoragePath: (path: string) => `https://img.test/${path}`,
};
const unset = { isResizableHost: () => false, resolveStoragePath: () => null };
afterEach(() => configurePhotoScale(unset));

/** What the picture host reads out of an address. */
function asked(address: string | null): unknown {
  const bytes = Uint8Array.from(atob(address?.replace('https://img.test/', '') ?? ''), (sign) => sign.charCodeAt(0));
  return JSON.parse(new TextDecoder().decode(bytes));
}

test.each([
  ['https://img.test/a/b.jpg', 300.5, undefined, 'a/b.jpg', 301],
  ['https://img.test/a%2Fb.jpg/', 300, 0, 'a/b.jpg', 300],
  ['posters/é.jpg', 1920, 1080, 'posters/é.jpg', 1080],
])('%s drawn %s wide, at most %s, asks the host for %s at %s', (url, width, cap, key, asks) => {
  configurePhotoScale(own);
  expect(asked(sizedPhotoUrl(url, width, cap))).toEqual({ key, edits: { resize: { width: asks } } });
  expect(backdropPhotoUrl(url, 5000)).toBe(sizedPhotoUrl(url, 1080));
});

test('a picture that the service cannot scale is loaded from where it is', () => {
  expect([sizedPhotoUrl('a.jpg', 100), sizedPhotoUrl('https://img.test/a.jpg', 100)]).toEqual([
    'a.jpg',
    'https://img.test/a.jpg',
  ]);
  configurePhotoScale(own);
  for (const url of [
    'https://img.test/a.jpg?v=1',
    'https://other.test/a.jpg',
    '//img.test/a.jpg',
    'data:image/png,1',
  ]) {
    expect(sizedPhotoUrl(url, 100)).toBe(url);
  }
  expect(sizedPhotoUrl('https://img.test/a.jpg', Number.NaN)).toBe('https://img.test/a.jpg');
  expect([anchorPhotoUrl('  '), sizedPhotoUrl(null, 100)]).toEqual([null, null]);
});

test.each([
  ['nothing while the first card shows', [0, 1, 2, 3, 4], 3, 100, null],
  ['what follows the cards that a list draws', [3, 4, 5, 6, 7], 3, 100, { from: 13, to: 23 }],
  ['what follows a long window', [1, 2, 3], 21, 100, { from: 34, to: 44 }],
  ['no more than there is', [3, 4, 5, 6, 7], 3, 15, { from: 13, to: 15 }],
  ['nothing past the end', [3, 4, 5, 6, 7], 3, 12, null],
])('art is asked for ahead: %s', (_, visible, windowSize, count, span) => {
  expect(prefetchSpan(visible, windowSize, count)).toEqual(span);
});

test('a rail asks for its art once it has settled, and for none twice', () => {
  const sent: string[][] = [];
  let taken = false;
  let settle = () => {};
  const rail = new RailPrefetch({
    windowSize: 1,
    settleMs: 800,
    count: () => 100,
    artAt: (index) => (index === 6 ? null : `art ${index - (index % 2)}`),
    wait: (step) => {
      settle = step;
      return () => {
        settle = () => {};
      };
    },
    ahead: 6,
    perPass: 2,
    memory: new CappedMemo(3),
    send: (urls) => {
      sent.push([...urls]);
      return taken;
    },
  });
  rail.start();
  rail.look([50]);
  rail.look([3]);
  expect(sent).toEqual([]);
  settle();
  taken = true;
  rail.look([3]);
  rail.look([3]);
  expect(sent).toEqual([['art 4', 'art 6'], ['art 4', 'art 6'], ['art 8']]);
  rail.start();
  rail.look([20]);
  rail.stop();
  settle();
  expect(sent).toHaveLength(3);
});
