import { expect, test } from 'vitest';
import { adoptLexicon } from '@/foundation';
import { REELS_TAB_IDS } from './page-tokens';
import { cleanRoamDoc, cleanRoamSlot, EMPTY_ROAM, type RoamDoc, resolveRoamViewer } from './roam-fields';
import { mergeRoam, readRoamLeaf, roamPathKey, sameRoamDoc, writeRoamLeaf } from './roam-merge';
import { parseRoamReply, roamBody } from './roam-wire';

const viewer = (part: Record<string, unknown>): RoamDoc => cleanRoamDoc({ viewers: { 3: part } });
const step = (seekStepSec?: number) => (seekStepSec === undefined ? EMPTY_ROAM : viewer({ seekStepSec }));

test('a document keeps only sound values that differ from their defaults, and what other releases added', () => {
  const raw = { seekStepSec: 10, timeFormat: '25h', scriptSize: 0, benchedSports: [1, 'x'], reelsTabOrder: [] };
  expect(cleanRoamSlot('viewer', raw)).toEqual({ reelsTabOrder: [] });
  expect(cleanRoamSlot('viewer', { scriptLanguage: null, newer: null, scriptSizes: { tv: 20, old: 0 } })).toEqual({
    scriptLanguage: null,
    newer: null,
    scriptSizes: { tv: 20 },
  });
  const sizes = { scriptSize: 20, scriptSizes: { tv: 24 }, timeFormat: null };
  expect(resolveRoamViewer(sizes, 'tv')).toMatchObject({ scriptSize: 24, timeFormat: '24h', uiLanguage: null });
  expect(resolveRoamViewer(sizes, 'constructor').scriptSize).toBe(20);
});

test.each([
  // base, mine, theirs: merged, needs a put, clash
  [undefined, 15, 15, 15, false, null],
  [undefined, 15, undefined, 15, true, null],
  [undefined, undefined, 15, 15, false, null],
  [15, undefined, 15, undefined, true, null],
  [15, 20, 25, 25, false, [20, 25]],
  [15, undefined, 20, 20, false, [10, 20]],
])('one value changed from %s to %s here and %s there', (base, mine, theirs, result, needsPut, clash) => {
  const merge = mergeRoam(step(base), step(mine), step(theirs));
  expect(readRoamLeaf(merge.merged, ['viewers', '3', 'seekStepSec'])).toBe(result);
  expect(merge.overwrites).toHaveLength(needsPut ? 1 : 0);
  expect(merge.clashes.map((found) => [found.mine, found.theirs])).toEqual(clash ? [clash] : []);
  if (clash) expect(roamPathKey(merge.clashes[0]?.path ?? ['global', ''])).toBe('viewers/3/seekStepSec');
});

test('caption sizes of two devices merge, and null differs from a default', () => {
  const base = viewer({ scriptSizes: { a: 20, b: 20 } });
  const mine = viewer({ scriptSizes: { a: 24, b: 20 } });
  const theirs = viewer({ scriptSizes: { a: 20, b: 30 } });
  const merge = mergeRoam(base, mine, theirs);
  expect(merge).toMatchObject({ clashes: [], overwrites: [[['viewers', '3', 'scriptSizes', 'a'], 20]] });
  expect(merge.merged.viewers[3]).toEqual({ scriptSizes: { a: 24, b: 30 } });
  expect(sameRoamDoc(viewer({ scriptLanguage: null }), EMPTY_ROAM)).toBe(false);
  expect(sameRoamDoc(viewer({ newer: null }), EMPTY_ROAM)).toBe(true);
});

test('names such as "__proto__" are members like others and reach no other object', () => {
  const hostile = JSON.parse(
    '{"global":{"__proto__":{"devView":true}},"viewers":{"__proto__":{"rollOn":false},"3":{"constructor":1}}}',
  );
  const doc = cleanRoamDoc(hostile);
  const { merged } = mergeRoam(EMPTY_ROAM, EMPTY_ROAM, doc);
  const written = writeRoamLeaf(merged, ['viewers', '__proto__', 'seekStepSec'], 15);
  expect(readRoamLeaf(written, ['viewers', '__proto__', 'seekStepSec'])).toBe(15);
  expect(readRoamLeaf(EMPTY_ROAM, ['viewers', 'constructor', 'name'])).toBeUndefined();
  expect(Object.getPrototypeOf(written.viewers)).toBe(Object.prototype);
  expect(({} as { rollOn?: unknown }).rollOn).toBeUndefined();
});

test('the document travels under the names and words of the service, which may use a word for several things', () => {
  const [reel, saga, hub] = [REELS_TAB_IDS.reel, REELS_TAB_IDS.saga, 'zvu21ay2qk'];
  const values = { [reel]: 'movies', [saga]: 'shows', [hub]: 'shows', zvrdf3ufoe: 'channels' };
  adoptLexicon({ keys: { zk00000001: 'rating' }, values });
  const doc = cleanRoamDoc({
    global: { saveLogin: false, beta: [1] },
    viewers: { 7: { seekStepSec: 30, hubPage: hub, reelsTabOrder: ['channels', saga, reel] } },
  });
  const { data } = roamBody(doc);
  expect(JSON.parse(data)).toEqual({
    saveLogin: false,
    beta: [1],
    7: { rewindIntrval: 30, defaultHomePage: 'shows', librarySectionOrder: ['channels', 'shows', 'movies'] },
  });
  expect(parseRoamReply({ data })).toEqual(doc);
  // As a record it has been through the reply's naming, which adds tokens.
  expect(parseRoamReply({ data: { ...JSON.parse(data), rating: 1, zk00000001: 1 } })?.global).toEqual({
    saveLogin: false,
    beta: [1],
    rating: 1,
  });
  expect(parseRoamReply({ data: '{"5":{"uiLanguage":"ru","timeFormat":"12h"},"8":9}' })).toEqual({
    global: { 8: 9 },
    viewers: { 5: { timeFormat: '12h' } },
  });
  for (const data of ['  ', 'no', '[]', [], null, undefined]) expect(parseRoamReply({ data })).toBeNull();
});
