import { expect, test } from 'vitest';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { detailFace, holdStays, listFace, listKeepers } from './focus-faces';

test('a page shows what it has, and a failed list its retry', () => {
  expect([detailFace(true, true), detailFace(true, false), detailFace(false, false)]).toEqual([
    'content',
    'hold',
    'fault',
  ]);
  expect([
    listFace(true, true, 3),
    listFace(true, false, 3),
    listFace(false, false, 3),
    listFace(false, false, 0),
  ]).toEqual(['retry', 'hold', 'list', 'empty']);
  expect([
    holdStays('hold', 'hold', 'hold'),
    holdStays('list', 'hold', 'hold'),
    holdStays('list', 'hold', 'list'),
  ]).toEqual([true, true, false]);
});

test('the node of the face on the screen becomes the target at once', () => {
  const [retry, list]: FocusNode[] = [{}, {}];
  const target = { current: null as FocusNode | null };
  const nodes = new Map<string, FocusNode | null>();
  const keep = listKeepers(nodes, target, { current: 'list' });
  keep.retry(retry as FocusNode);
  expect(target.current).toBeNull();
  keep.list(list as FocusNode);
  expect(target.current).toBe(list);
  expect(nodes.get('retry')).toBe(retry);
});
