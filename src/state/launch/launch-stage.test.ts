import { afterEach, expect, test, vi } from 'vitest';
import { visitRecord } from '../session/pass-visit';
import { ANN, FRAME, GRANT, sessionKit } from '../session/session.rig';
import { type LaunchPhase, launchStage, watchLaunchPhase } from './launch-stage';
import { launchPassVisit, retryRefusedPass } from './pass-launch';

afterEach(() => vi.useRealTimers());

test('the first screen follows from who is signed in, and waits until that is known', () => {
  const known = {
    membersLoaded: true,
    passReady: true,
    wireMapsReady: true,
    member: false,
    pass: false,
    refused: false,
  };
  const cases = [
    [{}, 'signin'],
    [{ refused: true }, 'refused'],
    [{ pass: true, refused: true }, 'pass'],
    [{ pass: true, member: true }, 'member'],
    [{ pass: true, wireMapsReady: false }, 'wait'],
    [{ member: true, wireMapsReady: false }, 'wait'],
    [{ wireMapsReady: false }, 'signin'],
    [{ pass: true, membersLoaded: false }, 'wait'],
    [{ member: true, passReady: false }, 'wait'],
  ] as const;
  for (const [facts, stage] of cases) expect(launchStage({ ...known, ...facts }), JSON.stringify(facts)).toBe(stage);
});

test('a long wait is slow, then stuck, unless it ends before', () => {
  vi.useFakeTimers();
  const phases: LaunchPhase[] = [];
  watchLaunchPhase((phase) => phases.push(phase));
  const stop = watchLaunchPhase(() => {});
  vi.advanceTimersByTime(7999);
  expect(phases).toEqual(['calm']);
  vi.advanceTimersByTime(1);
  expect(phases).toEqual(['calm', 'slow']);
  stop();
  expect(vi.getTimerCount()).toBe(1);
  vi.advanceTimersByTime(14_000);
  expect(phases).toEqual(['calm', 'slow', 'stuck']);
});

test('of a user who does not stay signed in only the name is left, also after a sign-out', async () => {
  const { kit, vault } = sessionKit();
  const relaunch = vi.fn(async () => true);
  expect(await launchPassVisit(kit, async () => false, relaunch)).toBe(true);
  await vault.signin.keep(ANN);
  await vault.passVisit.keep(visitRecord(FRAME, GRANT));
  const unsure = async () => {
    throw new Error('No preferences');
  };
  expect(await launchPassVisit(kit, unsure, relaunch)).toBe(true);
  expect(await vault.passVisit.read()).not.toBeNull();
  const forgets = async (username: string) => username !== 'ann';
  expect(await launchPassVisit(kit, forgets, relaunch)).toBe(false);
  const nameAlone = { username: 'ann', password: '' };
  expect([await vault.passVisit.read(), await vault.signin.read()]).toEqual([null, nameAlone]);
  await vault.signin.keep(ANN);
  expect(await launchPassVisit(kit, forgets, relaunch)).toBe(false);
  expect([await vault.signin.read(), relaunch.mock.calls.length]).toEqual([nameAlone, 2]);
});

test('a refused pass is tried again only with a whole sign-in', async () => {
  const signIn = vi.fn(async () => true);
  expect(await retryRefusedPass({ username: 'ann', password: '' }, signIn)).toBe(false);
  expect(signIn).not.toHaveBeenCalled();
  expect(await retryRefusedPass({ username: 'ann', password: 'secret' }, signIn)).toBe(true);
  signIn.mockRejectedValue(new TypeError('Network request failed'));
  expect(await retryRefusedPass({ username: 'ann', password: 'secret' }, signIn)).toBe(false);
});
