import { mount, pause } from '@browser/react-native/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { titleService } from '@/features/reels/service.rig';
import { adoptLexicon } from '@/foundation';
import { type Deps, DepsProvider, launchLatch, QueryClient, roamPrefs } from '@/state';
import { useLaunchAtStart } from './launch-at-start';
import { ROUTE } from './wire';

const play = vi.fn();

function Host({ held }: { held: boolean }) {
  useLaunchAtStart({ held, settling: false, play });
  return null;
}

beforeEach(async () => {
  launchLatch.reset();
  await roamPrefs.open('ann');
  roamPrefs.patchViewer({ launchStation: 'two' });
});

test("the viewer's launch station plays once, when nothing holds the screen", async () => {
  const { agent, session, calls } = titleService({ GET: [{ id: 'one' }, { id: 'two', name: 'Two' }] });
  adoptLexicon({ endpoints: { [ROUTE.stationsByListing]: 'stations' } });
  const services = { client: agent, session, queryClient: new QueryClient() } as Deps;
  const draw = (held: boolean) =>
    mount(
      <DepsProvider services={services}>
        <Host held={held} />
      </DepsProvider>,
    );
  await draw(true);
  await pause(600);
  expect([play.mock.calls.length, calls()]).toEqual([0, []]);
  await draw(false);
  await vi.waitFor(() => expect(play).toHaveBeenCalledOnce());
  expect([play.mock.lastCall?.[0].name, calls()]).toEqual(['Two', ['GET stations/two']]);
  await pause(600);
  expect(play).toHaveBeenCalledOnce();
});
