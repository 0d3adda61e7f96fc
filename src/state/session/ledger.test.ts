import { expect, test, vi } from 'vitest';
import { debugInsightsOn } from '@/foundation';
import { createQueryAgent } from '../query/agent';
import { switchViewer } from './active-viewer';
import { VisitLedger } from './ledger';
import { FRAME, GRANT } from './session.rig';

const MARQUE = { small: 'a.png', large: null };

test('a close ends everything but the refusal, and a new pass ends that too', () => {
  const ledger = new VisitLedger({ clientKind: 'app-android', release: '' });
  const blank = ledger.snapshot();
  expect([ledger.release(), ledger.passClosings()]).toEqual([null, 0]);

  ledger.openPass(FRAME, { ...GRANT, marque: MARQUE });
  ledger.setViewer(3);
  ledger.setDevView(true);
  ledger.renewPass({ ...GRANT, bearer: 'Bearer new' });
  expect(ledger.callerCard()).toMatchObject({ authHeader: 'Bearer new', viewer: 3 });
  expect(ledger.snapshot()).toMatchObject({ pass: FRAME, passMarque: null, devView: true });
  expect(debugInsightsOn()).toBe(true);

  ledger.closePass(true);
  expect(ledger.snapshot()).toEqual({ ...blank, passRefused: true });
  expect([ledger.passClosings(), debugInsightsOn()]).toEqual([1, false]);
  ledger.openPass(FRAME, GRANT);
  expect(ledger.snapshot().passRefused).toBe(false);
  ledger.wipe();
  expect([ledger.snapshot(), ledger.passClosings()]).toEqual([blank, 2]);
});

test('watchers hear of changes once, and of nothing after they left', () => {
  const ledger = new VisitLedger({ clientKind: 'app-android' });
  const late = vi.fn();
  const watcher = vi.fn(() => leaveLate());
  ledger.admit(watcher);
  ledger.admit(watcher);
  const leaveLate = ledger.admit(late);
  const before = ledger.snapshot();
  ledger.setViewer(null);
  ledger.dropPassRefusal();
  expect(ledger.snapshot()).toBe(before);
  expect(watcher).not.toHaveBeenCalled();
  ledger.setViewer(0);
  expect(watcher).toHaveBeenCalledExactlyOnceWith(ledger.snapshot());
  expect(late).not.toHaveBeenCalled();
});

test('a new viewer makes every cached answer old; choosing none leaves them', () => {
  const ledger = new VisitLedger({ clientKind: 'app-android' });
  const cache = createQueryAgent();
  const old = () => cache.getQueryState(['films'])?.isInvalidated;
  cache.setQueryData(['films'], []);
  ledger.setViewer(1);
  switchViewer(ledger, cache, 1);
  switchViewer(ledger, cache, null);
  expect([ledger.snapshot().viewer, old()]).toEqual([null, false]);
  switchViewer(ledger, cache, 2);
  expect([ledger.snapshot().viewer, old()]).toEqual([2, true]);
});
