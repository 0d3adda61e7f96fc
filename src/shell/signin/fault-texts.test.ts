import { expect, test } from 'vitest';
import { bootI18n, faultCopy, i18n, NotSettledFault, StatusFault } from '@/foundation';
import { pairingFaultText, signInFaultText, waitText } from './fault-texts';

bootI18n('en');

const status = (code: number, body?: unknown) =>
  new StatusFault(
    code,
    'https://tv.test/',
    typeof body === 'string' ? body : body === undefined ? '' : JSON.stringify(body),
  );
const cutOff = Object.assign(new Error('Aborted'), { name: 'AbortError' });
const unreached = new TypeError('Network request failed');

test('what a failed sign-in says', () => {
  const markup = status(500, { message: '<h1>Oops</h1>' });
  const cases: [unknown, string][] = [
    [new NotSettledFault(), i18n.t('qegbnx8w')],
    [status(500, { message: ' Closed for the night ' }), 'Closed for the night'],
    [markup, faultCopy(markup)],
    [status(401), i18n.t('qiii7ctl')],
    [status(403, { error: 'Too many devices' }), 'Too many devices'],
    [unreached, faultCopy(unreached)],
  ];
  for (const [failure, text] of cases) expect(signInFaultText(failure)).toBe(text);
});

test('what a failed pairing says', () => {
  const cases: [unknown, string][] = [
    [cutOff, i18n.t('qdtcaxsb')],
    [unreached, i18n.t('q6jnkowr')],
    [status(410), i18n.t('q8a7tzh4')],
    [status(429, { data: { ttl: 90 } }), i18n.t('q6b7kuoo', { ttl: '1m 30s' })],
    [status(429, { data: { ttl: 0 } }), i18n.t('q9x3t78o')],
    [status(429, { data: { ttl: '90' } }), i18n.t('q9x3t78o')],
    [status(429, 'null'), i18n.t('q9x3t78o')],
    [status(429), i18n.t('q9x3t78o')],
    [status(500), i18n.t('qhldms97')],
    [new Error('?'), i18n.t('qhldms97')],
  ];
  for (const [failure, text] of cases) expect(pairingFaultText(failure)).toBe(text);
});

test.each([
  [3725, '1h 2m 5s'],
  [60, '1m'],
  [7200, '2h'],
  [90.7, '1m 30s'],
  [90, '1 мин 30 с', 'ru'],
  [90, '1m 30s', 'en-unheardof'],
])('%d seconds read %s', (seconds, text, language?: string) =>
  expect(waitText(seconds, language).replace(/\s/g, ' ')).toBe(text),
);
