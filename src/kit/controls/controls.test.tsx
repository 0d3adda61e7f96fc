import { act, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDevice } from '@/device';
import { fakeDevice } from '@/device/fake-device';
import { PaletteProvider } from '@/kit/palette/palette';
import { Button } from './button';
import { FocusLockContext } from './focus-settled';
import { Focusable } from './focusable';
import { ChoiceChips, GlyphButton, PickField } from './form-widgets';
import { InputField, SteadyInput } from './inputs';

const COLORS = {
  primary: '#FF7A5C',
  onPrimary: '#1C0A05',
  background: '#0B1118',
  surface: '#131C26',
  surfaceVariant: '#1D2935',
  textPrimary: '#F5F8FB',
  textSecondary: '#A4B4C4',
  accent: '#59D0E8',
  error: '#FF5D67',
  focus: '#00FF00',
};
const [PRIMARY, ACCENT, ERROR, FOCUS] = [
  'rgb(255, 122, 92)',
  'rgb(89, 208, 232)',
  'rgb(255, 93, 103)',
  'rgb(0, 255, 0)',
];

let place: HTMLElement;
let root: Root;

beforeEach(() => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  place = document.createElement('div');
  document.body.append(place);
  root = createRoot(place);
});
afterEach(async () => {
  await act(async () => root.unmount());
  place.remove();
});

async function draw(element: ReactNode, isTV = true): Promise<void> {
  installDevice(fakeDevice({ isTelevision: () => isTV }));
  await act(async () =>
    root.render(
      <PaletteProvider colors={COLORS} isTV={isTV}>
        {element}
      </PaletteProvider>,
    ),
  );
  // A window that had nothing to focus looks again after a while.
  await act(async () => new Promise((done) => setTimeout(done, 150)));
}

async function press(key: string): Promise<void> {
  for (const type of ['keydown', 'keyup']) {
    await act(async () => document.body.dispatchEvent(new KeyboardEvent(type, { key, bubbles: true })));
  }
  await act(async () => new Promise((done) => setTimeout(done, 50)));
}

const named = (name: string) => place.querySelector(`[aria-label="${name}"]`) as HTMLElement;
const lookOf = (name: string) => getComputedStyle(named(name));
const ringed = () =>
  [...place.querySelectorAll<HTMLElement>('[aria-label]')]
    .filter((element) => getComputedStyle(element).outlineColor === FOCUS)
    .map((element) => element.getAttribute('aria-label'));

const draws: string[] = [];

function Counted({ name }: { name: string }) {
  draws.push(name);
  return name;
}

function Row() {
  draws.push('row');
  return ['a', 'b', 'c'].map((name) => (
    <Focusable key={name} accessibilityLabel={name}>
      <Counted name={name} />
    </Focusable>
  ));
}

test('a key press moves the ring and draws no content anew', async () => {
  await draw(<Row />);
  expect(ringed()).toEqual(['a']);
  expect(lookOf('a')).toMatchObject({ outlineWidth: '3px', outlineOffset: '3px', outlineStyle: 'solid' });
  const { width, height } = named('b').getBoundingClientRect();
  draws.length = 0;
  await press('ArrowDown');
  expect(ringed()).toEqual(['b']);
  expect(named('b').getBoundingClientRect()).toMatchObject({ width, height });
  expect(draws).toEqual([]);
});

test('focus can be marked by a border, or by a style alone', async () => {
  await draw(
    <>
      <Focusable accessibilityLabel="border" ring="border" focusedStyle={{ opacity: 0.9 }} />
      <Focusable accessibilityLabel="style" ring={false} style={{ height: 10 }} focusedStyle={{ opacity: 0.8 }} />
    </>,
  );
  expect(lookOf('border')).toMatchObject({ borderTopWidth: '2px', borderTopColor: ACCENT, opacity: '0.9' });
  await press('ArrowDown');
  expect(lookOf('border')).toMatchObject({ borderTopWidth: '2px', borderTopColor: 'rgba(0, 0, 0, 0)', opacity: '1' });
  expect(lookOf('style').opacity).toBe('0.8');
  expect(ringed()).toEqual([]);
});

test('a disabled button is reached and ignores select; what is disabled itself or locked is passed over', async () => {
  const onPress = vi.fn();
  await draw(
    <>
      <PickField label="closed" value={1} disabled onPress={onPress} />
      <Button title="off" disabled onPress={onPress} />
      <GlyphButton icon="trash" accessibilityLabel="glyph off" disabled onPress={onPress} />
      <FocusLockContext value={true}>
        <Button title="locked" />
        <Focusable accessibilityLabel="target" isTVSelectable style={{ width: 50, height: 10 }} />
      </FocusLockContext>
      <Button title="on" onPress={onPress} />
    </>,
  );
  expect(ringed()).toEqual(['off']);
  expect(lookOf('off').opacity).toBe('0.4');
  await press('Enter');
  await press('ArrowDown');
  expect(lookOf('glyph off').borderTopColor).toBe(FOCUS);
  await press('Enter');
  expect(onPress).not.toHaveBeenCalled();
  await press('ArrowDown');
  expect(ringed()).toEqual(['target']);
  await press('ArrowDown');
  await press('Enter');
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('a media button keeps its frame while it has focus, also after a press', async () => {
  await draw(<Button title="media" shape="media" progress={0.5} disabled />);
  const frame = () => getComputedStyle(named('media').parentElement as HTMLElement).borderTopColor;
  expect([frame(), lookOf('media').opacity]).toEqual([ACCENT, '1']);
  await press('Enter');
  expect(frame()).toBe(ACCENT);
});

test('a phone dims what is pressed and shows no ring', async () => {
  const onPress = vi.fn();
  await draw(
    <>
      <Button title="ghost" variant="ghost" onPress={onPress} />
      <Button title="off" disabled onPress={onPress} />
    </>,
    false,
  );
  expect(ringed()).toEqual([]);
  const touch = (name: string, type: string) =>
    act(async () => named(name).dispatchEvent(new PointerEvent(type, { bubbles: true })));
  await touch('ghost', 'pointerdown');
  expect(lookOf('ghost')).toMatchObject({ opacity: '0.62', backgroundColor: 'rgba(255, 122, 92, 0.14)' });
  await touch('ghost', 'pointerup');
  expect(lookOf('ghost').opacity).toBe('1');
  await act(async () => named('off').click());
  expect(onPress).not.toHaveBeenCalled();
  await act(async () => named('ghost').click());
  expect(onPress).toHaveBeenCalledTimes(1);
});

test.each([
  [1.7, '100%'],
  [-0.2, '0%'],
  [null, undefined],
])('progress %s draws a bar of %s', async (progress, width) => {
  await draw(<Button title="load" progress={progress} />);
  const bar = named('load').querySelectorAll<HTMLElement>('div:not([dir])')[1];
  expect(bar?.style.width).toBe(width);
});

test('a pick field shows what it has, chips the choice of their caller', async () => {
  const onChange = vi.fn();
  const options = [
    { key: 'a', label: 'All' },
    { key: 'b', label: 'Films' },
  ];
  await draw(
    <>
      <PickField label="none" value={null} onPress={vi.fn()} />
      <PickField label="empty" value="" onPress={vi.fn()} />
      <PickField label="zero" value={0} onPress={vi.fn()} />
      <ChoiceChips options={options} value="b" onChange={onChange} />
    </>,
  );
  expect(['none', 'empty', 'zero'].map((name) => named(name).textContent)).toEqual(['none—', 'empty—', 'zero0']);
  const chips = [...(place.firstElementChild?.parentElement?.lastElementChild?.children ?? [])] as HTMLElement[];
  expect(chips.map((chip) => getComputedStyle(chip).backgroundColor === PRIMARY)).toEqual([false, true]);
  await act(async () => chips[0]?.click());
  expect(onChange.mock.calls).toEqual([['a']]);
  expect(getComputedStyle(chips[0] as HTMLElement).backgroundColor).not.toBe(PRIMARY);
});

test('a field in error keeps its colour under focus and shows the error in place of the hint', async () => {
  await draw(<InputField label="Name" hint="Three letters" error="Too short" />);
  const field = place.querySelector('input')?.parentElement as HTMLElement;
  expect(getComputedStyle(field).borderTopColor).toBe(ERROR);
  expect(place.textContent).toBe('NameToo short');
  await draw(<InputField label="Name" hint="Three letters" />);
  expect(getComputedStyle(field).borderTopColor).toBe(FOCUS);
  expect(place.textContent).toBe('NameThree letters');
});

test('a steady input stays through typing and wiping, and is replaced for another text', async () => {
  const typed: string[] = [];
  const show = (value: string) => draw(<SteadyInput value={value} onChangeText={(text) => typed.push(text)} />);
  const input = () => place.querySelector('input') as HTMLInputElement;
  const type = (text: string) =>
    act(async () => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input(), text);
      input().dispatchEvent(new Event('input', { bubbles: true }));
    });
  await show('');
  const first = input();
  await press('Enter');
  for (const text of ['a', 'ab', 'abc']) {
    await type(text);
    await show(text);
  }
  expect([typed, input() === first, first.value]).toEqual([['a', 'ab', 'abc'], true, 'abc']);
  await show('');
  expect([first.value, input() === first, document.activeElement === first]).toEqual(['', true, true]);
  await show('word');
  expect([input() === first, input().value]).toEqual([false, 'word']);
});
