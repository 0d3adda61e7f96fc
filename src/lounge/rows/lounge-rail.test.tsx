import { focused, mount, pause, press } from '@browser/react-native/testing';
import { useState } from 'react';
import { View } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { CoverCard } from '@/kit/cards/cover-card';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Focusable } from '@/kit/controls/focusable';
import { LoungeCoverScope } from '../focus/cover-scope';
import { LoungeSideRailContext } from '../focus/entry-hooks';
import { TVPage } from '../tv-page';
import { LoungeRail, type LoungeRailProps } from './lounge-rail';
import { LoungeRailPlaceholder, type LoungeRailPlaceholderProps } from './rail-placeholder';

const drawn: string[] = [];

function Card({ name }: { name: string }) {
  drawn.push(name);
  return <CoverCard title={name} width={300} height={100} />;
}

const CARDS = ['a', 'b', 'c'];
const rail: LoungeRailProps<string> = {
  title: 'Films',
  data: CARDS,
  renderItem: (name) => <Card name={name} />,
  keyExtractor: (name) => name,
  moreLabel: 'more',
};

function Screen({ covered = false, side = true, ...own }: Partial<LoungeRailProps<string>> & Scene) {
  const [menu, setMenu] = useState<FocusNode | null>(null);
  return (
    <TVPage>
      <View style={{ flexDirection: 'row' }}>
        <View style={{ width: 100 }}>
          <Focusable accessibilityLabel="nearer" style={{ width: 100, height: 250 }} />
          <Focusable ref={setMenu} accessibilityLabel="menu" style={{ width: 100, height: 50 }} />
        </View>
        <LoungeSideRailContext.Provider value={side ? menu : null}>
          <LoungeCoverScope covered={covered}>
            <View style={{ width: 1000 }}>
              <Focusable accessibilityLabel="tab" hasTVPreferredFocus style={{ width: 100, height: 50 }} />
              <LoungeRail {...rail} {...own} />
            </View>
          </LoungeCoverScope>
        </LoungeSideRailContext.Provider>
        <Focusable accessibilityLabel="beyond" style={{ width: 100, height: 200 }} />
      </View>
    </TVPage>
  );
}

interface Scene {
  covered?: boolean;
  side?: boolean;
}

beforeEach(() => {
  drawn.length = 0;
});

test('a rail leads left to the side rail, and keeps focus at its right end', async () => {
  await mount(<Screen />);
  await press('ArrowDown', ...Array(5).fill('ArrowRight'));
  expect(focused()).toBe('c');
  await press('ArrowLeft', 'ArrowLeft');
  expect(focused()).toBe('a');
  await press('ArrowLeft');
  expect(focused()).toBe('menu');
});

test('more cards are asked for before the remote is on the last one', async () => {
  const onEndReached = vi.fn();
  await mount(<Screen data={[...'abcdefgh']} onEndReached={onEndReached} />);
  await press('ArrowDown');
  expect(onEndReached).not.toHaveBeenCalled();
  await press(...Array(6).fill('ArrowRight'));
  expect(focused()).toBe('g');
  await vi.waitFor(() => expect(onEndReached).toHaveBeenCalled());
});

test('a page that is covered and shown again draws none of its cards anew', async () => {
  await mount(<Screen />);
  expect(new Set(drawn)).toEqual(new Set(CARDS));
  drawn.length = 0;
  await mount(<Screen covered />);
  await mount(<Screen />);
  await pause(400);
  expect(drawn).toEqual([]);
});

test('asking for more leaves focus on a card, and what loads takes none', async () => {
  const onShowMore = vi.fn(() => told.push(focused()));
  const told: (string | null)[] = [];
  await mount(<Screen onShowMore={onShowMore} cardWidth={300} cardHeight={100} />);
  await press('ArrowDown', ...Array(5).fill('ArrowRight'));
  expect(focused()).toBe('more');
  await press('Enter');
  expect(told).toEqual(['c']);
  await mount(<Screen isFetchingMore cardWidth={300} cardHeight={100} />);
  await press('ArrowRight');
  expect(focused()).toBe('c');

  await mount(<Screen key="one" data={['a']} onShowMore={onShowMore} />);
  await press('ArrowDown', ...Array(5).fill('ArrowRight'));
  expect(focused()).toBe('more');
  await press('Enter');
  expect(told).toEqual(['c', 'a']);
});

test('a failed rail keeps its retry, and focus on it, until the retry has ended', async () => {
  const onRetry = vi.fn();
  const draw = (own: Partial<LoungeRailPlaceholderProps>) =>
    mount(
      <TVPage>
        <LoungeRailPlaceholder title="Films" emptyText="None" errorText="Failed" retryLabel="Again" {...own} />
      </TVPage>,
    );
  const host = await draw({ onRetry });
  expect(focused()).toBe('Again');
  await press('Enter');
  expect(onRetry).toHaveBeenCalledTimes(1);
  await draw({ loading: true });
  expect(focused()).toBe('Again');
  await draw({});
  expect(host.textContent).toBe('FilmsNone');
  await draw({ onRetry, retryLabel: undefined });
  expect(host.textContent).toBe('FilmsNone');
});
