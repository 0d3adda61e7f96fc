import { useEffect } from 'react';
import { BackHandler } from 'react-native';
import { expect, test, vi } from 'vitest';
import { mount, press } from '../testing';

/** The browser of a television. */
vi.hoisted(() => vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (SMART-TV; Linux)'));

function Film({ onBack }: { onBack: () => void }) {
  useEffect(() => {
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      onBack();
      return true;
    });
    return () => listener.remove();
  }, [onBack]);
  return null;
}

/** The browser goes back by one entry, and the page returns to where it stood. */
async function goBack(): Promise<void> {
  const stood = history.state;
  const heard = new Promise((done) => window.addEventListener('popstate', done, { once: true }));
  history.back();
  await heard;
  await vi.waitFor(() => expect(history.state).toBe(stood));
}

test('each way back of the browser is one press of back; a browser that tells of the key as well means the same press', async () => {
  vi.useRealTimers();
  const onBack = vi.fn();
  await mount(<Film onBack={onBack} />);
  const entries = history.length;
  const goes = [goBack, goBack, goBack];
  for (const go of goes) await go();
  expect(onBack).toHaveBeenCalledTimes(3);
  expect(history.length).toBe(entries);
  // Time passes, or the keys would be taken for those three.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 60_000);
  await press('GoBack', 'GoBack');
  await goBack();
  await goBack();
  expect(onBack).toHaveBeenCalledTimes(5);
});
