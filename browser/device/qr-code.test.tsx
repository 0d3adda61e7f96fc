import { mount } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { QrCode } from './qr-code';

/** What a code of this level can hold. */
const LONGEST = 2331;

test('a text that is too long for any code leaves an empty place', async () => {
  const open = (value: string) => mount(<QrCode value={value} size={100} />);
  const place = await open('a'.repeat(LONGEST));
  const code = () => place.querySelector('path')?.getAttribute('d');
  await vi.waitFor(() => expect(code()).toMatch(/^M/));
  await open('a'.repeat(LONGEST + 1));
  await vi.waitFor(() => expect(code()).toBeNull());
});
