import { expect, test } from 'vitest';
import { LANGUAGE_CODES, langCode, namedLanguage } from './language-codes';

test.each([
  ['en-US', 'en'],
  ['pt_BR', 'pt'],
  ['English (US)', 'en'],
  ['english language pack', 'en'],
  [' Português ', 'pt'],
  ['eng', 'en'],
  ['yue', 'zh'],
  ['est', 'et'],
  ['nb-NO', 'no'],
  ['nn', 'nn'],
  ['fil', 'fil'],
  ['tl', 'fil'],
  ['iw', 'he'],
  ['haw', 'haw'],
  ['xx', 'xx'],
  ['e', null],
  ['constructor', null],
  ['und', null],
  ['qaa-x', null],
  ['None', null],
  ['  ', null],
  [undefined, null],
])('%s is %s', (text, code) => {
  expect(langCode(text)).toBe(code);
});

test('a language is known by its name', () => {
  expect([namedLanguage(' Deutsch '), namedLanguage('de')]).toEqual(['de', null]);
});

test('the list of languages is whole, in order and without doubles', () => {
  expect(LANGUAGE_CODES).toEqual([...new Set(LANGUAGE_CODES)].sort());
  expect(LANGUAGE_CODES).toHaveLength(181);
});
