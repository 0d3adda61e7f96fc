import { mount, press } from '@browser/react-native/testing';
import { useContext } from 'react';
import { BackHandler } from 'react-native';
import { expect, test, vi } from 'vitest';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { FocusSettledContext } from '@/kit/controls/focus-settled';
import { Focusable } from '@/kit/controls/focusable';
import { TVPage } from '../tv-page';
import { LoungeCoverScope } from './cover-scope';
import { useLoungeFocusTag, useLoungeGuideTargets } from './entry-hooks';
import { loungeLayerUp, useLoungeLayer } from './layers';

function Layer({ open, onBack }: { open: boolean; onBack: () => void }) {
  useLoungeLayer(open, onBack);
  return null;
}

test('back belongs to the layer that opened last, by what it was drawn with last', async () => {
  const shell = vi.fn(() => true);
  const [below, above, later] = [vi.fn(), vi.fn(), vi.fn()];
  const listener = BackHandler.addEventListener('hardwareBackPress', shell);
  await mount([<Layer key="a" open onBack={below} />, <Layer key="b" open onBack={above} />]);
  await mount([<Layer key="a" open onBack={below} />, <Layer key="b" open onBack={later} />]);
  await press('Escape');
  expect([shell, below, above, later].map((back) => back.mock.calls.length)).toEqual([0, 0, 0, 1]);
  await mount([<Layer key="a" open onBack={below} />]);
  expect(loungeLayerUp()).toBe(true);
  await press('Escape');
  expect(below).toHaveBeenCalledTimes(1);
  await mount([<Layer key="a" open={false} onBack={below} />]);
  expect(loungeLayerUp()).toBe(false);
  await press('Escape');
  expect(shell).toHaveBeenCalledTimes(1);
  listener.remove();
});

const node: FocusNode = document.createElement('div') as object;
let seen: { settled: boolean | null; tagged: boolean; targets: FocusNode[] | undefined }[] = [];

function Probe() {
  seen.push({
    settled: useContext(FocusSettledContext),
    tagged: useLoungeFocusTag(node) !== undefined,
    targets: useLoungeGuideTargets(null, node),
  });
  return <Focusable style={{ height: 50 }} />;
}

test('links are withheld while covered, and guides hear of their targets anew when the cover lifts', async () => {
  const draw = (covered: boolean) =>
    mount(
      <TVPage>
        <LoungeCoverScope covered={covered}>
          <Probe />
        </LoungeCoverScope>
      </TVPage>,
    );
  seen = [];
  for (const covered of [false, true, false]) await draw(covered);
  expect(seen).toMatchObject([
    { settled: null, tagged: true },
    { settled: false, tagged: false },
    { settled: false, tagged: false },
  ]);
  await expect.poll(() => seen[3]).toEqual({ settled: true, tagged: true, targets: [node] });
  expect(seen[3]?.targets).not.toBe(seen[2]?.targets);
});
