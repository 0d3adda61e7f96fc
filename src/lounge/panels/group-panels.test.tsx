import { focused, mount, press, type } from '@browser/react-native/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Focusable } from '@/kit/controls/focusable';
import { TVPage } from '../tv-page';
import { LoungeFilterChip, LoungeFilterGroup, LoungeFilterPanel, LoungeNumberBox } from './filter-panel';
import { LoungeSideTray } from './side-tray';
import type { TrayGroup } from './side-tray-rules';

const told: unknown[] = [];
const tell = (name: string) => (value?: unknown) => {
  told.push(value === undefined ? name : `${name} ${value}`);
};

let now = 0;
beforeEach(() => {
  told.length = 0;
  now = 1_000_000;
  vi.spyOn(Date, 'now').mockImplementation(() => now);
});
afterEach(() => {
  vi.restoreAllMocks();
});

test('chips and buttons of a filter panel follow one guard, and focus stays inside', async () => {
  await mount(
    <TVPage>
      <LoungeFilterChip label="outside" selected={false} onPress={tell('outside')} />
      <LoungeFilterPanel
        visible
        title="Filters"
        resetLabel="Reset"
        applyLabel="Apply"
        onReset={tell('reset')}
        onApply={tell('apply')}
        onClose={tell('close')}
      >
        <LoungeFilterGroup title="Genre">
          <LoungeFilterChip label="Drama" selected onPress={tell('drama')} />
          <LoungeNumberBox placeholder="Year" value="" onChangeText={tell('year')} />
        </LoungeFilterGroup>
      </LoungeFilterPanel>
    </TVPage>,
  );
  expect(focused()).toBe('Drama');
  await press('Enter');
  expect(told).toEqual([]);
  now += 701;
  await press('Enter');
  expect(told).toEqual(['drama']);

  await press('ArrowLeft', 'ArrowUp');
  expect(focused()).toBe('Drama');
  await press('ArrowRight', 'Enter');
  await type('x1');
  await press('ArrowDown', 'ArrowRight', 'ArrowRight', 'ArrowDown');
  expect(focused()).toBe('Apply');
  await press('Enter', 'ArrowLeft', 'Enter', 'Escape');
  expect(told.slice(1)).toEqual(['year x1', 'apply', 'reset', 'close']);
});

test('a chip outside any panel reacts at once', async () => {
  await mount(
    <TVPage>
      <LoungeFilterChip label="outside" selected={false} onPress={tell('outside')} />
    </TVPage>,
  );
  await press('Enter');
  expect(told).toEqual(['outside']);
});

test('a tray begins on its first option, also under a row that switches all on', async () => {
  const options = ['a', 'b'].map((key) => ({ key, label: key }));
  const group = (selectedKeys: string[]): TrayGroup => ({
    id: 'sport',
    title: 'Sport',
    options,
    selectedKeys,
    onSelect: tell('select'),
    onResetAll: tell('all'),
    resetLabel: 'All',
  });
  const draw = (selectedKeys: string[]) =>
    mount(
      <TVPage>
        <Focusable accessibilityLabel="page" style={{ height: 50 }} />
        <LoungeSideTray visible title="Show" groups={[group(selectedKeys)]} onClose={tell('close')} />
      </TVPage>,
    );
  await draw(['a']);
  expect(focused()).toBe('a');
  await press('Enter');
  expect(told).toEqual([]);
  await press('ArrowUp');
  expect(focused()).toBe('All');
  await press('Enter', 'ArrowLeft', 'ArrowDown', 'Enter');
  expect(told).toEqual(['all', 'select a']);
  await draw(['a', 'b']);
  expect(document.querySelector('[aria-label="All"]')).toBeNull();
  expect(focused()).toBe('a');
});
