import { expect, test, vi } from 'vitest';
import { makeBell } from '@/foundation/bell';
import { followDevView } from './developer-view';

test('the session gets the preference once it is known, and again after a sign-out', () => {
  const { listen, ring } = makeBell();
  let known = false;
  let devView = false;
  const setDevView = vi.fn();
  const store = { hydrated: () => known, global: () => ({ devView }) as never, subscribe: listen };
  const stop = followDevView(store, { setDevView });
  const change = (next: { known?: boolean; devView?: boolean }) => {
    known = next.known ?? known;
    devView = next.devView ?? devView;
    ring();
  };
  expect(setDevView).not.toHaveBeenCalled();

  change({ known: true, devView: true });
  change({});
  expect(setDevView.mock.calls).toEqual([[true]]);

  // A sign-out has switched it off meanwhile.
  change({ known: false });
  change({ known: true });
  change({ devView: false });
  expect(setDevView.mock.calls).toEqual([[true], [true], [false]]);

  stop();
  change({ devView: true });
  expect(setDevView).toHaveBeenCalledTimes(3);
});
