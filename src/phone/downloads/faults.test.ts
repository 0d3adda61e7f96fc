import { expect, test } from 'vitest';
import { classifyStashError, httpStashFailure, nativeStashFailure, staleStashLink } from './faults';

test.each([
  ['HTTP 403 Forbidden', 'http-auth', true],
  ['http/1.1 503', 'http-server', false],
  ['Received HTTP: 410', 'http-not-found', true],
  ['HTTP 451', 'http-other', false],
  ['HTTP 302 and HTTP 4040', 'unknown', false],
  ['No space left on device (ENOSPC)', 'storage-full', false],
  ['disk is full', 'storage-full', false],
  ['diskfull', 'unknown', false],
  ['SSL handshake timed out', 'timeout', false],
  ['Connection reset: forbidden', 'network', true],
  ['a lossless track', 'tls', false],
  ['EIO: i/o error', 'file-write', false],
  ['video.eion', 'unknown', false],
  ['Canceled', 'canceled-system', false],
  ['CoreMediaErrorDomain -12660', 'unknown', true],
  ['CoreMediaErrorDomain -126601', 'unknown', false],
])('a transfer that ends with "%s"', (text, code, stale) => {
  const fault = classifyStashError(text);
  expect(fault).toMatchObject({ code, detail: text });
  expect(staleStashLink(fault)).toBe(stale);
});

test('a fault keeps what the system added, and one without words says so', () => {
  expect(nativeStashFailure('Socket closed', 'code 7')).toMatchObject({
    code: 'network',
    detail: 'Socket closed | code 7',
  });
  expect(classifyStashError('')).toEqual({
    code: 'unknown',
    message: 'Transfer failed',
    detail: '(no error message)',
  });
  expect(httpStashFailure(401)).toEqual({
    code: 'http-auth',
    message: 'Access denied (HTTP 401) — the download link may have expired',
    detail: 'HTTP 401',
  });
});
