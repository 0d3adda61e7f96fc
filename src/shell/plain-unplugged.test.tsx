import { mount } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { markReach } from '@/foundation';
import { PlainUnplugged } from './plain-unplugged';
import { scriptedServices } from './shell.rig';

test('a television that is on before its router looks for the service as soon as there is a line', async () => {
  const retry = vi.fn();
  markReach(false);
  await mount(scriptedServices().around(<PlainUnplugged retry={retry} retrying={false} signOut={() => {}} />));
  expect(retry).not.toHaveBeenCalled();
  markReach(true);
  await vi.waitFor(() => expect(retry).toHaveBeenCalledTimes(1));
});
