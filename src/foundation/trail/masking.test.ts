import { expect, test } from 'vitest';
import { maskSensitive } from './masking';

const RUN = 'abcDEF0123456789-_abcde'; // 23 characters

test.each([
  ['GET https://me:pw@api.test:8443/v1/list?sig=1 failed', 'GET https://api.test:8443/… failed'],
  [
    'HTTP://cdn.test/ and https://cdn.test and https://cdn.test#x',
    'HTTP://cdn.test and https://cdn.test and https://cdn.test/…',
  ],
  ['password: hunter2 for Token abc', 'password=*** for Token ***'],
  ['key = 12; tokens left 3, api_key=7', 'key=*** tokens left 3, api_key=7'],
  ['Authorization: Bearer ab1 sent', 'Authorization=*** sent'],
  ['authorization Basic YTpi', 'authorization ***'],
  ['authorization=ab1\nnext line', 'authorization=***\nnext line'],
  [`run ${RUN} ends`, `run ${RUN} ends`],
  [`run ${RUN}f ends`, 'run *** ends'],
])('masks %j', (text, masked) => {
  expect(maskSensitive(text)).toBe(masked);
});
