import { afterEach, beforeEach, expect, test } from 'vitest';
import { switchOff } from './device';
import { type Phone, switchOnPhone } from './phone';
import { switchOn } from './television';

let phone: Phone;
beforeEach(async () => {
  phone = await switchOnPhone();
  await phone.signIn();
});
afterEach(() => switchOff(phone));

const saves = async () => (await phone.received('account/preferences')).filter(({ method }) => method === 'PUT').length;

test('a viewer who is added on the phone, and a setting of theirs, are there on the television', async () => {
  await phone.tap('Settings', 'Add viewer');
  await phone.tap('Name');
  await phone.type('Mia');
  await phone.tap('Save');
  await phone.tap('Mia');
  await phone.tap('Settings', 'Playback');
  await phone.tap('Increase', 'Increase');
  await phone.sees('20 s');
  await phone.back();
  await phone.tap('Application', '12 hours');
  await expect.poll(saves).toBeGreaterThan(0);

  // It shows a code, and says where on the phone that belongs.
  const tv = await switchOn({ beside: phone });
  const code = await tv.page.getByLabel(/^[a-z\d]{6}$/i).getAttribute('aria-label');
  await phone.back();
  await phone.tap('Enter to TV', 'TV code');
  await phone.type(`${code}`);
  await phone.tap('Pair TV');
  await phone.sees('Successfully connected!');
  await tv.watchAs('Mia');
  await tv.reaches('Home');
  await tv.seeks('ArrowDown', 'Settings');
  await tv.press('Enter');
  await tv.reaches('Playback');
  await tv.sees('20 s');
  await tv.seeks('ArrowDown', 'Application');
  await tv.sees('12 hours');
  await switchOff(tv);
});

test('the phone starts on the page that the viewer has chosen', async () => {
  const selected = () => phone.page.getByRole('tab', { selected: true }).filter({ visible: true }).last().textContent();
  const before = await saves();
  await phone.tap('Settings', 'Content', 'Start page', 'My list');
  await expect.poll(saves).toBeGreaterThan(before);
  await phone.page.reload();
  await expect.poll(selected).toBe('My list');
});
