import { createHash, createHmac } from 'node:crypto';
import { expect, test } from 'vitest';
import { hashHex, sealHex } from './digests';

// Lengths around the block size, where padding goes wrong, and characters of one to four bytes.
const TEXTS = ['', 'abc', ...[55, 56, 63, 64, 65, 119, 120].map((length) => 'x'.repeat(length)), 'é — Привет 🎬'];

test.each(TEXTS)('digests and signs %j as every other system does', (text) => {
  expect(hashHex(text)).toBe(createHash('sha256').update(text).digest('hex'));
  for (const key of TEXTS) expect(sealHex(text, key)).toBe(createHmac('sha256', key).update(text).digest('hex'));
});

test('stored digests stay valid', () => {
  expect(hashHex('multiview|api.test|ann')).toBe('f034f48b87d9dd5bd86088e5e6b30a5715edc831959e3f961855d64047d185b4');
});
