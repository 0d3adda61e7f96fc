import { mount } from '@browser/touch/testing';
import { expect, test, vi } from 'vitest';
import { discardClip, sightStill } from '@/cameras/ledger';
import { clearLocalMember, eraseActiveMember, membersReady, signIn } from '@/cameras/member-book';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { titleService } from '@/features/reels/service.fixture';
import { phoneBench } from '@/phone/bench.fixture';
import { sessionKit } from '@/state/session/session.fixture';
import type { SerialStashCoordinator } from './coordinator';
import { memoryVault } from './memory-vault.fixture';
import { StashHome } from './stash-home';
import { clipStashId } from './stash-items';
import { useStashCoordinator } from './stashes';

let queue: SerialStashCoordinator | null = null;

function Catch() {
  queue = useStashCoordinator();
  return null;
}

const clip = (id: string) => ({
  id,
  cameraId: 'door',
  cameraName: 'Front door',
  url: `https://cameras.test/${id}.mp4`,
  startedAt: 1,
  durationSec: 60,
  sizeBytes: 1,
});

test('a recording that is erased takes its download along, and so does a member; signing out takes none', async () => {
  const { files, transfers, kept, started, bring } = memoryVault();
  installDevice(fakeDevice({ isTelevision: () => false, files, transfers }));
  const { kit, answers } = sessionKit();
  const recordings = ['one', 'two', 'three'].map(clip);
  answers.login = { username: 'alice', email: 'a@site.test', settings: { cameras: [], recordings } };
  await membersReady();
  await signIn(kit, 'alice', 'lantern');
  expect(sightStill().recordings).toHaveLength(3);

  await mount(
    phoneBench(titleService()).around(
      <StashHome>
        <Catch />
      </StashHome>,
    ),
  );
  const ids = async () => (await queue?.list())?.map(({ id }) => id).sort();
  for (const [index, { id, url, cameraName: title }] of recordings.entries()) {
    await queue?.enqueue({ id: clipStashId(id), title, sourceUrl: url });
    await vi.waitFor(() => expect(started).toHaveLength(index + 1));
    bring();
    await vi.waitFor(async () => expect((await queue?.list())?.every(({ localPath }) => localPath)).toBe(true));
  }
  discardClip('one');
  await vi.waitFor(async () => expect(await ids()).toEqual(['capture:three', 'capture:two']));
  expect([...kept.values()].filter((text) => text.startsWith('https'))).toHaveLength(2);

  clearLocalMember();
  await signIn(kit, 'alice', 'lantern');
  expect(await ids()).toHaveLength(2);
  await eraseActiveMember(kit);
  await vi.waitFor(async () => expect(await ids()).toEqual([]));
  expect(kept.size).toBe(0);
});
