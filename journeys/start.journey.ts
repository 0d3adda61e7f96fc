import { afterAll, beforeAll, expect, test } from 'vitest';
import { switchOn, type Television } from './television';

let tv: Television;
beforeAll(async () => {
  tv = await switchOn();
});
afterAll(() => tv?.switchOff());

test('a new television asks for a sign-in', async () => {
  await tv.page.getByText('Sign in').first().waitFor();
  expect(await tv.page.title()).toBe('Tidelight');
});
