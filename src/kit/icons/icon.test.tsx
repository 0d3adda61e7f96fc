import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PaletteProvider } from '@/kit/palette/palette';
import { ROUND_GLYPHS, SQUARE_GLYPHS } from './glyphs';
import { Icon, type IconName, type IconProps } from './icon';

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
};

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

async function pathsOf(...icons: IconProps[]): Promise<SVGPathElement[][]> {
  await act(async () =>
    root.render(
      <PaletteProvider colors={COLORS}>
        {icons.map((icon) => (
          <Icon key={`${icon.name} ${icon.cap}`} {...icon} />
        ))}
      </PaletteProvider>,
    ),
  );
  return [...place.querySelectorAll('svg')].map((drawing) => [...drawing.querySelectorAll('path')]);
}

test('every glyph is drawn large enough and inside its margin', async () => {
  const all: IconProps[] = [
    ...(Object.keys(SQUARE_GLYPHS) as IconName[]).map((name) => ({ name, cap: 'square' as const })),
    ...(Object.keys(ROUND_GLYPHS) as IconName[]).map((name) => ({ name, cap: 'round' as const })),
  ];
  expect(all).toHaveLength(101);
  const drawn = await pathsOf(...all);
  const astray = all.filter((_, index) => {
    const boxes = (drawn[index] ?? []).map((path) => path.getBBox());
    const left = Math.min(...boxes.map(({ x }) => x));
    const top = Math.min(...boxes.map(({ y }) => y));
    const right = Math.max(...boxes.map(({ x, width }) => x + width));
    const foot = Math.max(...boxes.map(({ y, height }) => y + height));
    const inside = left >= 2.5 && top >= 2.5 && right <= 21.5 && foot <= 21.5;
    return !inside || Math.max(right - left, foot - top) < 12;
  });
  expect(astray).toEqual([]);
});

test('round ends bring their own drawing, or soften the square one', async () => {
  const [play, home, tick, own] = await pathsOf(
    { name: 'play', cap: 'round' },
    { name: 'home', cap: 'round' },
    { name: 'check', strokeWidth: 2.25, color: '#010203' },
    { name: 'home' },
  );
  expect(play?.[0]?.getAttribute('d')).toBe('M7.5 5L19 12L7.5 19Z');
  expect(home?.[0]?.getAttribute('d')).toBe(own?.[0]?.getAttribute('d'));
  const look = (paths?: SVGPathElement[]) =>
    ['stroke', 'stroke-width', 'stroke-linecap', 'stroke-linejoin'].map((name) => paths?.[0]?.getAttribute(name));
  expect(look(home)).toEqual([COLORS.textPrimary, '2', 'round', 'round']);
  expect(look(tick)).toEqual(['#010203', '2.25', 'square', 'miter']);
  expect(look(own)[1]).toBe('1.75');
});
