import { createHmac } from 'node:crypto';
import { expect, test } from 'vitest';
import { hashHex, sealHex } from './digests';

test('digests and signatures are those that are stored and that the service compares', () => {
  expect(hashHex('multiview|api.test|ann')).toBe('f034f48b87d9dd5bd86088e5e6b30a5715edc831959e3f961855d64047d185b4');
  const [text, key] = ['é — Привет 🎬', 'ключ'];
  expect(sealHex(text, key)).toBe(createHmac('sha256', key).update(text).digest('hex'));
});
