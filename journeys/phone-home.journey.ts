import { afterEach, beforeEach, test } from 'vitest';
import { switchOff } from './device';
import { type Phone, switchOnPhone } from './phone';

let phone: Phone;
beforeEach(async () => {
  phone = await switchOnPhone();
  await phone.signIn();
  await phone.sees('Recent channels');
});
afterEach(() => switchOff(phone));

test('a search is narrowed, and leads to a film; it is kept in the list, and leaves it after a question', async () => {
  await phone.tap('Titles and channels');
  await phone.type('harbour');
  await phone.sees('The Unsent Harbour');
  await phone.tap('Filters', 'Thriller', 'Apply');
  await phone.sees('Nothing found for “harbour”');
  await phone.tap('Filters', 'Thriller', 'Drama', 'Apply');
  await phone.sees('The Unsent Harbour');
  await phone.tap('Films', 'Borrowed Harbour');
  await phone.sees('Add to my list');
  await phone.tap('Add to my list', 'Back');
  await phone.back();
  await phone.sees('Recent channels');

  await phone.tap('My list', 'Everything', 'Films');
  await phone.hold('Borrowed Harbour');
  await phone.sees('Remove from my list?');
  await phone.tap('Remove');
  await phone.misses('Borrowed Harbour');
});

test('a held channel tells what can be done with it; the finger that held it presses nothing', async () => {
  await phone.hold('Studio Nord');
  await phone.sees('Add to multiview');
  await phone.tap('Remove from recently watched', 'Remove');
  await phone.misses('Studio Nord');
});
