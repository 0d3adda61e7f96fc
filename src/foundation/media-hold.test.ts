import { expect, test } from 'vitest';
import { holdMedia, mediaHeld, onMediaHold } from './media-hold';

test('media is busy from the first hold to the last release', () => {
  const heard: boolean[] = [];
  const forgetBroken = onMediaHold(() => {
    throw new Error('broken listener');
  });
  const forget = onMediaHold((held) => heard.push(held));
  const first = holdMedia();
  const second = holdMedia();
  first();
  first();
  expect(mediaHeld()).toBe(true);
  second();
  expect(mediaHeld()).toBe(false);
  expect(heard).toEqual([true, false]);
  forget();
  forgetBroken();
  holdMedia()();
  expect(heard).toHaveLength(2);
});
