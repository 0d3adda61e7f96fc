import { focused, hold, mount, press } from '@browser/react-native/testing';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { bootI18n } from '@/foundation/texts/i18n';
import { Focusable } from '@/kit/controls/focusable';
import { TAB_MOVE_COPY } from '../copy';
import { TVPage } from '../tv-page';
import { LoungePillTabs } from './pill-tabs';
import { LoungeSpotContext } from './section-tab-kit';
import { LoungeSectionTabs, type LoungeSectionTabsProps } from './section-tabs';

bootI18n();

const tabs = ['films', 'series', 'sport'].map((key) => ({ key, label: key }));
const told: unknown[] = [];
const spots = {
  tabs: (node: object | null) => told.push((node as HTMLElement | null)?.ariaLabel ?? 'gone'),
  spot: (place: string) => told.push(place),
};
const hinted = () => document.body.textContent?.includes(TAB_MOVE_COPY.hint);

function Tabs(own: Partial<LoungeSectionTabsProps>) {
  const [order, setOrder] = useState(tabs);
  return (
    <TVPage>
      <LoungeSpotContext.Provider value={spots}>
        <LoungeSectionTabs
          tabs={order}
          active="films"
          onPick={(key) => told.push(`pick ${key}`)}
          holdRight
          onMove={(key, step) => {
            const next = order.filter((tab) => tab.key !== key);
            const place = order.findIndex((tab) => tab.key === key);
            next.splice(place + step, 0, order[place] as (typeof tabs)[0]);
            setOrder(next);
          }}
          {...own}
        />
      </LoungeSpotContext.Provider>
      <Focusable accessibilityLabel="card" style={{ width: 1900, height: 100 }} />
    </TVPage>
  );
}

const order = () => [...document.querySelectorAll('[role="tab"]')].map((tab) => tab.ariaLabel);

test('a held tab moves one place, offered only where there is one', async () => {
  await mount(<Tabs />);
  await hold('Enter');
  expect(focused()).toBe(TAB_MOVE_COPY.right);
  expect(document.body.textContent).not.toContain(TAB_MOVE_COPY.left);
  await press('ArrowDown', 'Enter');
  expect(order()).toEqual(['series', 'films', 'sport']);
  expect(focused()).toBe('films');
  await hold('Enter');
  expect(focused()).toBe(TAB_MOVE_COPY.left);
  await press('Escape');
  expect(order()).toEqual(['series', 'films', 'sport']);
  expect(focused()).toBe('films');
  expect(told).not.toContain('pick films');

  await mount(<Tabs key="one" tabs={tabs.slice(0, 1)} />);
  await hold('Enter');
  expect(focused()).toBe('films');
  expect(hinted()).toBe(false);
});

test('tabs tell where focus is, and hint at moving only while it is on them', async () => {
  await mount(<Tabs />);
  told.length = 0;
  expect(hinted()).toBe(true);
  await press('ArrowRight', 'ArrowRight', 'ArrowRight');
  expect(focused()).toBe('sport');
  expect(told).toEqual(['content', 'tabs', 'content', 'tabs']);
  await press('ArrowDown');
  expect(told.at(-1)).toBe('content');
  await expect.poll(hinted).toBe(false);
  await mount(<Tabs active="series" />);
  expect(told.slice(-2)).toEqual(['gone', 'series']);
});

test('pills switch on a press', async () => {
  const onPick = vi.fn();
  await mount(
    <TVPage>
      <LoungePillTabs tabs={tabs} active="films" onPick={onPick} />
    </TVPage>,
  );
  await press('ArrowRight');
  expect(onPick).not.toHaveBeenCalled();
  await press('Enter');
  expect(onPick).toHaveBeenCalledWith('series');
});
