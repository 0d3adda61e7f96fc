import { expect, test } from 'vitest';
import { CardMemoryState, type CardRails, heirOfLostCard } from './card-memory-state';

test.each<[string, CardRails, string | null]>([
  ['the card before it', { top: ['x'], rail: ['a', 'b', 'd'] }, 'b'],
  ['the last card of a rail that got shorter', { rail: ['a'] }, 'a'],
  ['a card of the row beneath when the rail is empty', { top: ['x'], rail: [], next: ['y', 'z'] }, 'y'],
  ['a card of the row above when nothing lies beneath', { top: ['x'] }, 'x'],
  ['the lead card when no row is left', {}, 'lead'],
])('a lost card is inherited by %s', (_, rails, heir) => {
  const before = { top: ['x'], rail: ['a', 'b', 'c', 'd'], next: ['y', 'z'] };
  expect(heirOfLostCard(before, rails, 'c', 'lead')).toBe(heir);
});

test('the first card is inherited by the new first', () => {
  expect(heirOfLostCard({ rail: ['a', 'b'] }, { rail: ['b'] }, 'a', 'lead')).toBe('b');
});

test('a card has an heir while it is gone, by the rails that held it last, and is its own when it is back', () => {
  const memory = new CardMemoryState();
  const heir = (rails: CardRails) => {
    memory.see(rails);
    return memory.heir(rails, 'lead');
  };
  expect(heir({ rail: ['a', 'b', 'c'] })).toBeNull();
  memory.focus('c', { rail: ['a', 'b', 'c'] });
  expect(heir({ rail: ['x', 'y', 'c'] })).toBeNull();
  expect(heir({ rail: ['x', 'y'] })).toBe('y');
  expect(heir({ rail: ['c'] })).toBe('c');
  memory.focus('c', { rail: ['c'] });
  expect(heir({ rail: ['c'] })).toBeNull();
  memory.focus('elsewhere', { rail: ['c'] });
  expect(heir({ rail: [] })).toBeNull();
});
