import { mount } from '@browser/touch/testing';
import { expect, test, vi } from 'vitest';
import { discardClip, sightStill, useClips } from '@/cameras/ledger';
import { clearLocalMember, eraseActiveMember, membersReady, signIn } from '@/cameras/member-book';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { titleService } from '@/features/reels/service.rig';
import { phoneBench } from '@/phone/bench.rig';
import { useOfflinePlayableClips } from '@/phone/cameras/clips/clip-stash';
import { sessionKit } from '@/state/session/session.rig';
import type { SerialStashCoordinator } from './coordinator';
import { memoryVault } from './memory-vault.rig';
import { StashHome } from './stash-home';
import { clipStashId } from './stash-items';
import { useStashCoordinator } from './stashes';

let queue: SerialStashCoordinator | null = null;
let playable: string[] = [];

function Catch() {
  queue = useStashCoordinator();
  playable = useOfflinePlayableClips(useClips().recordings).map(({ id }) => id);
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
    // The last one comes from a release that named no member.
    const member = id === 'three' ? null : 'alice';
    await queue?.enqueue({ id: clipStashId(member, id), title, sourceUrl: url });
    await vi.waitFor(() => expect(started).toHaveLength(index + 1));
    bring();
    await vi.waitFor(async () => expect((await queue?.list())?.every(({ localPath }) => localPath)).toBe(true));
  }
  discardClip('one');
  await vi.waitFor(async () => expect(await ids()).toEqual(['capture:alice:two', 'capture:three']));
  expect([...kept.values()].filter((text) => text.startsWith('https'))).toHaveLength(2);

  await vi.waitFor(() => expect(playable).toEqual(['two', 'three']));

  // Another member's recordings have the same ids.
  clearLocalMember();
  const others = recordings.map((each) => ({ ...each, url: `https://others.test/${each.id}.mp4` }));
  answers.login = { username: 'bob', email: 'b@site.test', settings: { cameras: [], recordings: others } };
  await signIn(kit, 'bob', 'lantern');
  await vi.waitFor(() => expect([sightStill().recordings.length, playable]).toEqual([3, []]));
  for (const { id } of others) discardClip(id);

  clearLocalMember();
  answers.login = { username: 'alice', email: 'a@site.test', settings: { cameras: [], recordings } };
  await signIn(kit, 'alice', 'lantern');
  await vi.waitFor(() => expect(playable).toEqual(['two', 'three']));
  expect(await ids()).toHaveLength(2);
  await eraseActiveMember(kit);
  await vi.waitFor(async () => expect(await ids()).toEqual([]));
  expect(kept.size).toBe(0);
});
