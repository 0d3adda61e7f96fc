import { isShown, mount, shown, tap } from '@browser/touch/testing';
import { expect, test, vi } from 'vitest';
import { titleService } from '@/features/reels/service.rig';
import { requestApprove } from '@/kit';
import { phoneBench } from '../bench.rig';

test.each([undefined, 'media'] as const)('a touch beside a question takes it back (%s)', async (look) => {
  await mount(phoneBench(titleService({})).around(null));
  const [onApprove, onCancel] = [vi.fn(), vi.fn()];
  requestApprove({ title: 'Delete the film?', approveLabel: 'Delete', abortLabel: 'Keep', onApprove, onCancel, look });
  await shown('Delete the film?');
  await tap(document.elementFromPoint(195, 40) as HTMLElement);
  expect([isShown('Delete the film?'), onCancel.mock.calls.length, onApprove.mock.calls.length]).toEqual([false, 1, 0]);
});
