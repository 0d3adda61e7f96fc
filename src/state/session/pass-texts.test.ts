import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { i18n, markReach } from '@/foundation';
import { closePassVisit, openPassVisit } from './pass-visit';
import { ANN, FRAME, MAPS, sessionKit } from './session.fixture';

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  markReach(true);
  vi.useRealTimers();
});

const ROUTES = { 'sign-in': { data: { token: 'new' } } };
const TEXTS = { translations: { en: { qlate: 'Films' } } };

test('texts that a first sign-in had to do without are asked for until they come', async () => {
  const { kit, answers, routes } = sessionKit(ROUTES);
  const asked = () => routes().filter((route) => route === 'translations').length;
  expect(await openPassVisit(kit, FRAME, ANN, MAPS)).toBe(true);
  expect([i18n.t('qlate'), asked()]).toEqual(['qlate', 1]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(asked()).toBe(2);
  await vi.advanceTimersByTimeAsync(5999);
  expect(asked()).toBe(2);

  markReach(false);
  answers.translations = TEXTS;
  markReach(true);
  await vi.advanceTimersByTimeAsync(0);
  expect([i18n.t('qlate'), asked()]).toEqual(['Films', 3]);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(asked()).toBe(3);
});

test('after a sign-out nobody asks for its texts', async () => {
  const { kit, sent } = sessionKit(ROUTES);
  await openPassVisit(kit, FRAME, ANN, MAPS);
  await closePassVisit(kit);
  const before = sent.length;
  await vi.advanceTimersByTimeAsync(600_000);
  expect(sent).toHaveLength(before);
});
