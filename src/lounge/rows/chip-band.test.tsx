import { focused, mount, pause, press } from '@browser/react-native/testing';
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Focusable } from '@/kit/controls/focusable';
import { TVPage } from '../tv-page';
import { LOUNGE_CHIP_REST_MS, LoungeChipBand } from './chip-band';

const options = ['a', 'b', 'c', 'd'].map((key) => ({ key, label: key }));
const onSelect = vi.fn();
const onFocusOption = vi.fn();
const wait = (ms: number) => pause(ms);

function Page({ selectOnFocus = true }: { selectOnFocus?: boolean }) {
  const [up, setUp] = useState<FocusNode | null>(null);
  const [selected, setSelected] = useState('c');
  const select = (key: string) => {
    onSelect(key);
    setSelected(key);
  };
  return (
    <TVPage>
      <Focusable ref={setUp} accessibilityLabel="up" style={{ height: 50 }} />
      <Focusable accessibilityLabel="between" style={{ width: 100, height: 50 }} />
      <LoungeChipBand
        options={options}
        selectedKey={selected}
        onSelect={select}
        upTarget={up}
        selectOnFocus={selectOnFocus}
        onFocusOption={onFocusOption}
      />
    </TVPage>
  );
}

beforeEach(() => {
  onSelect.mockClear();
  onFocusOption.mockClear();
});

test('focus enters on the selected chip and selects the one that it rests on', async () => {
  await mount(<Page />);
  await press('ArrowDown', 'ArrowDown');
  expect(focused()).toBe('c');
  await press('ArrowLeft', 'ArrowLeft');
  expect(onSelect).not.toHaveBeenCalled();
  await wait(LOUNGE_CHIP_REST_MS + 50);
  expect(onSelect.mock.calls).toEqual([['a']]);

  await press('ArrowRight', 'ArrowUp');
  expect(focused()).toBe('up');
  await wait(LOUNGE_CHIP_REST_MS + 50);
  expect(onSelect).toHaveBeenCalledTimes(1);
});

test('a press selects at once and alone; focus by itself only where it is asked to', async () => {
  await mount(<Page />);
  await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'Enter');
  expect(onSelect.mock.calls).toEqual([['d']]);
  await wait(LOUNGE_CHIP_REST_MS + 50);
  expect(onSelect).toHaveBeenCalledTimes(1);

  await mount(<Page key="plain" selectOnFocus={false} />);
  await press('ArrowDown', 'ArrowDown', 'ArrowRight');
  await wait(LOUNGE_CHIP_REST_MS + 50);
  expect(onFocusOption).toHaveBeenLastCalledWith('d');
  expect(onSelect).toHaveBeenCalledTimes(1);
});
