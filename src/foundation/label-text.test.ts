import { expect, test } from 'vitest';
import { abbreviateCount, cleanLabel, genresLabel, scoreFacts, scoreLine, shortCount } from './label-text';

test.each([
  [999.4, '999'],
  [999.6, '1K'],
  [1500, '1.5K'],
  [9999, '10K'],
  [12_345, '12K'],
  [999_999, '1M'],
  [2.5e12, '2500B'],
])('%d reads %s', (count, text) => {
  expect(shortCount(count)).toBe(text);
});

test('facts that say nothing are dropped', () => {
  expect([' N/A ', 'no info', '  ', null, ' Drama '].map(cleanLabel)).toEqual([null, null, null, null, 'Drama']);
  expect(genresLabel('Drama, n/a, Crime, War')).toBe('Drama, Crime');
  expect(genresLabel(' , ,')).toBeNull();
  expect(['1,234,567', '12 345', 'many 12', ', ,'].map(abbreviateCount)).toEqual(['1.2M', '12K', 'many 12', ', ,']);
  expect(scoreLine('Score', scoreFacts('7.8', '1200'))).toBe('Score 7.8 (1.2K)');
  expect(scoreLine('Score', scoreFacts(' 7.8 ', 'n/a'))).toBe('Score 7.8');
  expect(['N/A', '0', '0.0'].map((score) => scoreLine('Score', scoreFacts(score, '1200')))).toEqual([null, null, null]);
});
