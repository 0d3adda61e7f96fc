import { createRef } from 'react';
import { FlatList, type ListRenderItemInfo, Pressable, Text, View } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { focused, focusedElement, mount, pause, press } from '../testing';

beforeEach(() => void vi.useRealTimers());

const CARDS = 500;
const MOST_FRAMES = 3000;

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);
const keyOf = (number: number) => String(number);
const steps: string[] = [];

const drawCard = ({ item }: ListRenderItemInfo<number>) => (
  <Pressable
    testID={`card ${item}`}
    style={{ width: 240, height: 200, margin: 4 }}
    onFocus={() => steps.push(`card ${item}`)}
  >
    <Text>{item}</Text>
  </Pressable>
);

function isInView(): boolean {
  const { left, right, top, bottom } = (focusedElement() as HTMLElement).getBoundingClientRect();
  return left >= 0 && top >= 0 && right <= window.innerWidth && bottom <= window.innerHeight;
}

test('a held key runs through a rail of 500 cards and never loses focus', async () => {
  await mount(<FlatList horizontal data={numbers(CARDS)} renderItem={drawCard} keyExtractor={keyOf} />);
  steps.length = 0;
  const lost: unknown[] = [];
  const send = (type: string, repeat: boolean) =>
    document.body.dispatchEvent(new KeyboardEvent(type, { key: 'ArrowRight', repeat, bubbles: true }));
  send('keydown', false);
  // Faster than any remote control: a repeat for each frame.
  for (let frame = 0; frame < MOST_FRAMES && focused() !== `card ${CARDS - 1}`; frame++) {
    await new Promise(requestAnimationFrame);
    if (!focusedElement()?.isConnected || !isInView()) lost.push(focused());
    await new Promise((done) => setTimeout(done));
    send('keydown', true);
  }
  send('keyup', false);
  expect(focused()).toBe(`card ${CARDS - 1}`);
  expect(steps).toEqual(
    numbers(CARDS)
      .slice(1)
      .map((number) => `card ${number}`),
  );
  expect(lost).toEqual([]);
  await press('ArrowLeft', 'ArrowLeft');
  expect(focused()).toBe(`card ${CARDS - 3}`);
});

test('arrows lead down onto rails that were never drawn, in the same column, and back up', async () => {
  const drawRail = ({ item }: ListRenderItemInfo<number>) => (
    <View style={{ height: 260 }}>
      <FlatList
        horizontal
        data={numbers(20).map((place) => 100 * item + place)}
        renderItem={drawCard}
        keyExtractor={keyOf}
      />
    </View>
  );
  await mount(<FlatList data={numbers(60)} renderItem={drawRail} keyExtractor={keyOf} initialNumToRender={1} />);
  await press('ArrowRight', 'ArrowRight');
  for (let rail = 1; rail <= 40; rail++) {
    await press('ArrowDown');
    expect(focused()).toBe(`card ${100 * rail + 2}`);
    expect(isInView()).toBe(true);
  }
  for (let rail = 39; rail >= 0; rail--) await press('ArrowUp');
  expect(focused()).toBe('card 2');
});

test('the cell that has focus stays where the viewer sees it while others come and go before it', async () => {
  const rail = (cards: number[]) => (
    <FlatList horizontal data={cards} renderItem={drawCard} keyExtractor={keyOf} initialNumToRender={30} />
  );
  const place = () => [focused(), focusedElement()?.getBoundingClientRect().left];
  await mount(rail(numbers(30).slice(2)));
  await press('ArrowRight', 'ArrowRight');
  const before = place();
  await mount(rail(numbers(30)));
  expect(place()).toEqual(before);
  await mount(rail(numbers(30).slice(1)));
  expect(place()).toEqual(before);
  // At the very start nothing is left to scroll back.
  await mount(rail([4, ...numbers(30).filter((card) => card !== 4)]));
  expect([focused(), isInView()]).toEqual(['card 4', true]);
});

test('the cell that has focus outlives a list that grows or is scrolled away', async () => {
  const list = createRef<FlatList<number>>();
  const rail = (count: number) => (
    <FlatList ref={list} horizontal data={numbers(count)} renderItem={drawCard} keyExtractor={keyOf} />
  );
  await mount(rail(30));
  await press(...numbers(29).map(() => 'ArrowRight'));
  const before = focusedElement()?.getBoundingClientRect().left;
  await mount(rail(60));
  expect([focused(), focusedElement()?.getBoundingClientRect().left]).toEqual(['card 29', before]);

  const holder = focusedElement();
  list.current?.scrollToOffset({ offset: 0 });
  await expect.poll(() => document.querySelector('[data-testid="card 0"]')).not.toBeNull();
  await pause(300);
  expect(focusedElement()).toBe(holder);
  await press('ArrowRight');
  expect([focused(), isInView()]).toEqual(['card 30', true]);
});
