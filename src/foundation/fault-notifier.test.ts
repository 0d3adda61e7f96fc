import { expect, test } from 'vitest';
import { type CrashReporter, installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { CrashFaultNotifier, initFaultReporting } from './fault-notifier';
import { FeatureFlag, FixedRemoteSetup } from './remote-setup';

function recorder(fails = false) {
  const calls: unknown[][] = [];
  const note =
    (name: string) =>
    (...given: unknown[]) => {
      calls.push([name, ...given]);
      if (fails) throw new Error('no reporter');
    };
  const crash: CrashReporter = {
    log: note('log'),
    setAttributes: note('attributes'),
    setUserId: note('user'),
    recordError: note('error'),
    setCollection: note('collection'),
  };
  return { calls, crash };
}

test.each([false, true])('every report reaches the crash reporter, which throws: %s', async (fails) => {
  const { calls, crash } = recorder(fails);
  installDevice(fakeDevice({ crash }));
  const notifier = new CrashFaultNotifier();
  const error = new Error('x');
  notifier.log('words');
  notifier.recordError(error, { name: 'net-fault', attributes: { method: 'GET' } });
  notifier.recordError(error);
  notifier.setUserId('u1');
  await initFaultReporting(true);
  expect(calls).toEqual([
    ['log', 'words'],
    ['attributes', { method: 'GET' }],
    ['error', error, 'net-fault'],
    ['error', error, undefined],
    ['user', 'u1'],
    ['collection', true],
  ]);
});

test('a fixed setup gives its values in their own type only', () => {
  const setup = new FixedRemoteSetup({ limit: '7', mandatoryUpdate: true });
  expect([setup.getNumber('limit', 5), setup.getString('limit'), setup.getBool(FeatureFlag.MandatoryUpdate)]).toEqual([
    5,
    '7',
    true,
  ]);
  expect(new FixedRemoteSetup().getBool(FeatureFlag.MandatoryUpdate)).toBe(false);
});
