import { mount, pause } from '@browser/react-native/testing';
import { ScrollView, View } from 'react-native';
import { expect, test } from 'vitest';
import { TVPage } from '../tv-page';
import { MODAL_ENTRY_LOCK_MAX_MS, type ModalEntryLock, useModalEntryLock } from './modal-entry';

let lock: ModalEntryLock;

function List({ open }: { open: boolean }) {
  lock = useModalEntryLock(open);
  return (
    <ScrollView ref={lock.scrollRef} testID="list" style={{ maxHeight: 200 }}>
      {open ? (
        <>
          <View style={{ height: 500 }} />
          <View onLayout={lock.onTargetLayout} style={{ height: 50 }} />
          <View style={{ height: 500 }} />
        </>
      ) : null}
    </ScrollView>
  );
}

const draw = (open: boolean) =>
  mount(
    <TVPage>
      <List open={open} />
    </TVPage>,
  );
const scrolled = () => document.querySelector('[data-testid="list"]')?.scrollTop;

test('a list opens on its target each time, and lets go of it by focus or by time', async () => {
  await draw(true);
  await expect.poll(scrolled).toBe(494);
  expect(lock.released).toBe(false);
  await pause(MODAL_ENTRY_LOCK_MAX_MS);
  expect(lock.released).toBe(true);

  await draw(false);
  expect([lock.released, scrolled()]).toEqual([false, 0]);
  await draw(true);
  await expect.poll(scrolled).toBe(494);
  lock.release();
  await expect.poll(() => lock.released).toBe(true);
});
