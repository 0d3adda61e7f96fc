import { expect, test, vi } from 'vitest';

vi.mock('../device/brand', () => ({ brand: {} }));

test('a page signs in by its own address, also for a brand without links, and takes the token from the address bar', async () => {
  const before = location.href;
  const token = 'once'.padEnd(40, '-');
  history.replaceState(null, '', `?loginToken=${token}`);
  // It reads the address while it loads.
  const { Linking } = await import('./linking');
  const here = location.href;
  history.replaceState(null, '', before);
  expect(here).not.toContain(token);

  const [{ boot }, { installDevice }] = await Promise.all([import('../device'), import('@/device')]);
  installDevice(await boot('phone'));
  const { getAppPersona } = await import('@/foundation');
  const { loginTokenFromUrl } = await import('@/phone/streaming/sign-in/login-link');
  const { deeplinkScheme: scheme, deeplinkHost: host } = getAppPersona();
  expect(loginTokenFromUrl(await Linking.getInitialURL(), { scheme, host })).toBe(token);
});
