import { expect, test } from 'vitest';
import { CardMemoryState, type CardRails, heirOfLostCard } from './card-memory-state';

test.each<[string, CardRails, string | null]>([
  ['the card before it', { top: ['x'], rail: ['a', 'b', 'd'] }, 'b'],
  ['the last card of a rail that got shorter', { rail: ['a'] }, 'a'],
  ['the lead card when the rail is empty', { rail: [] }, 'lead'],
  ['the lead card when the rail is gone', {}, 'lead'],
])('a lost card is inherited by %s', (_, rails, heir) => {
  expect(heirOfLostCard({ top: ['x'], rail: ['a', 'b', 'c', 'd'] }, rails, 'c', 'lead')).toBe(heir);
});

test('the first card is inherited by the new first', () => {
  expect(heirOfLostCard({ rail: ['a', 'b'] }, { rail: ['b'] }, 'a', 'lead')).toBe('b');
});

test('what changed while the page was covered is judged against what the viewer had seen', () => {
  const memory = new CardMemoryState();
  const seen = { rail: ['a', 'b', 'c'] };
  const step = (rails: CardRails, settled: boolean) => {
    memory.settle(settled, rails, 'lead');
    memory.reshape(rails, settled, 'lead');
  };
  step(seen, true);
  expect(memory.armed).toBe('lead');
  memory.focus('c');
  expect(memory.armed).toBeNull();
  step({ rail: ['x'] }, false);
  expect(memory.armed).toBeNull();
  step({ rail: ['a', 'b'] }, true);
  expect(memory.armed).toBe('b');
});
