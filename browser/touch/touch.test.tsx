import { useMemo } from 'react';
import { BackHandler, Modal, PanResponder, Pressable, Text, View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { back, drag, hold, mount, shown, tap } from './testing';

test('a tap presses, a long touch presses long, and neither does both', async () => {
  const said: string[] = [];
  const say = (word: string) => () => void said.push(word);
  await mount(
    <Pressable onPress={say('press')} onLongPress={say('long')} onPressIn={say('in')} onPressOut={say('out')}>
      <Text>Play</Text>
    </Pressable>,
  );
  await tap('Play');
  await vi.waitFor(() => expect(said).toEqual(['in', 'press', 'out']));
  said.length = 0;
  await hold('Play');
  expect(said).toEqual(['in', 'long', 'out']);
});

function DraggedRow({ pressed, moved }: { pressed: () => void; moved: (dx: number) => void }) {
  const gesture = useMemo(
    () =>
      PanResponder.create({
        onMoveShouldSetPanResponderCapture: (_, { dx }) => Math.abs(dx) > 10,
        onPanResponderMove: (_, { dx }) => moved(dx),
      }),
    [moved],
  );
  return (
    <View {...gesture.panHandlers}>
      <Pressable onPress={pressed} onLongPress={pressed}>
        <Text>Films</Text>
      </Pressable>
    </View>
  );
}

test('a touch that becomes a gesture presses nothing, and keeps the page from scrolling', async () => {
  const pressed = vi.fn();
  const moved = vi.fn();
  await mount(<DraggedRow pressed={pressed} moved={moved} />);
  let held = 0;
  const look = (event: Event) => {
    if (event.defaultPrevented) held += 1;
  };
  window.addEventListener('touchmove', look);
  await drag('Films', [120, 0]);
  (await shown('Films')).click();
  window.removeEventListener('touchmove', look);
  expect(moved).toHaveBeenCalled();
  expect(pressed).not.toHaveBeenCalled();
  expect(held).toBeGreaterThan(2);
  // The next touch is a press again.
  await tap('Films');
  expect(pressed).toHaveBeenCalledOnce();
});

test('back asks an open sheet first, then the newest listener', async () => {
  const said: string[] = [];
  const listeners = ['old', 'new'].map((name) =>
    BackHandler.addEventListener('hardwareBackPress', () => {
      said.push(name);
      return true;
    }),
  );
  await mount(<Modal visible onRequestClose={() => said.push('sheet')} />);
  await back();
  await mount(<Modal visible={false} />);
  await back();
  for (const listener of listeners) listener.remove();
  expect(said).toEqual(['sheet', 'new']);
});
