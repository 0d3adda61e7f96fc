import { clampTiles } from './caps';

/** A tile's rectangle in the units of the box that it lies in. */
export interface TileFrame {
  x: number;
  y: number;
  w: number;
  h: number;
}

export type TileMode = 'grid' | 'spotlight';
type TileForm = 'lounge' | 'portrait';
export type Direction = 'left' | 'right' | 'up' | 'down';

interface Box {
  w: number;
  h: number;
}

interface LayoutInput {
  count: number;
  mode: TileMode;
  box: Box;
  form: TileForm;
  gap: number;
  /** The tile that fills the box. */
  full?: number | null;
}

interface TileLayout {
  frames: readonly TileFrame[];
  contentHeight: number;
  scrolls: boolean;
}

const ASPECT = 16 / 9;
/** What the large tile takes of the row that it shares with the others. */
const SPOTLIGHT_SHARE = 0.7;
const MOST_IN_ONE_COLUMN = 4;
/** A tile lies in a direction when its centre is further that way than this. */
const NEIGHBOUR_THRESHOLD = 1;

/** Columns and rows by the number of tiles; with `lead` the first one is two cells wide and high. */
const SHAPES = [
  { cols: 0, rows: 0, lead: false },
  { cols: 1, rows: 1, lead: false },
  { cols: 2, rows: 1, lead: false },
  { cols: 3, rows: 2, lead: true },
  { cols: 2, rows: 2, lead: false },
  { cols: 3, rows: 2, lead: false },
  { cols: 3, rows: 2, lead: false },
  { cols: 3, rows: 3, lead: false },
  { cols: 3, rows: 3, lead: false },
  { cols: 3, rows: 3, lead: false },
] as const;

const times = <Item>(count: number, make: (index: number) => Item): Item[] =>
  Array.from({ length: count }, (_, i) => make(i));

function gridFrames(count: number, box: Box, gap: number): TileFrame[] {
  const { cols, rows, lead } = SHAPES[count] as (typeof SHAPES)[number];
  const fits = Math.min((box.w - (cols - 1) * gap) / cols, ((box.h - (rows - 1) * gap) / rows) * ASPECT);
  const w = Math.max(0, fits);
  const h = w / ASPECT;
  const left = (box.w - (cols * w + (cols - 1) * gap)) / 2;
  const top = (box.h - (rows * h + (rows - 1) * gap)) / 2;
  const cell = (column: number, row: number, span = 1) => ({
    x: left + column * (w + gap),
    y: top + row * (h + gap),
    w: span * w + (span - 1) * gap,
    h: span * h + (span - 1) * gap,
  });
  if (lead) return [cell(0, 0, 2), cell(2, 0), cell(2, 1)];
  return times(count, (index) => cell(index % cols, Math.floor(index / cols)));
}

/** One large tile, and the others in a block on its right. */
function spotlightFrames(count: number, box: Box, gap: number): TileFrame[] {
  const others = count - 1;
  const cols = others <= MOST_IN_ONE_COLUMN ? 1 : 2;
  const rows = Math.ceil(others / cols);
  const sideFillsHeight = cols * ((box.h - (rows - 1) * gap) / rows) * ASPECT + (cols - 1) * gap;
  const width = Math.max(
    0,
    Math.min(box.w - gap, (box.h * ASPECT) / SPOTLIGHT_SHARE, sideFillsHeight / (1 - SPOTLIGHT_SHARE)),
  );
  const large = { w: SPOTLIGHT_SHARE * width, h: (SPOTLIGHT_SHARE * width) / ASPECT };
  const sideWidth = Math.max(0, ((1 - SPOTLIGHT_SHARE) * width - (cols - 1) * gap) / cols);
  const side = { w: sideWidth, h: sideWidth / ASPECT };
  const sideHeight = rows * side.h + (rows - 1) * gap;
  const height = Math.max(large.h, sideHeight);
  const left = (box.w - (width + gap)) / 2;
  const top = (box.h - height) / 2;
  const sideTop = top + (height - sideHeight) / 2;
  return [
    { x: left, y: top + (height - large.h) / 2, ...large },
    ...times(others, (index) => ({
      x: left + large.w + gap + (index % cols) * (side.w + gap),
      y: sideTop + Math.floor(index / cols) * (side.h + gap),
      ...side,
    })),
  ];
}

/** A tall column that scrolls: whole tiles first, then pairs. */
function portraitFrames(count: number, mode: TileMode, box: Box, gap: number): TileFrame[] {
  const whole = Math.max(0, box.w);
  const half = Math.max(0, (box.w - gap) / 2);
  const stacked = count <= 2 ? count : count === 3 || mode === 'spotlight' ? 1 : 0;
  const pairsTop = stacked * (whole / ASPECT + gap);
  return times(count, (index) => {
    if (index < stacked) return { x: 0, y: index * (whole / ASPECT + gap), w: whole, h: whole / ASPECT };
    const place = index - stacked;
    const y = pairsTop + Math.floor(place / 2) * (half / ASPECT + gap);
    return { x: (place % 2) * (half + gap), y, w: half, h: half / ASPECT };
  });
}

export function tileFrames({ count, mode, box, form, gap: wanted, full = null }: LayoutInput): TileLayout {
  const tiles = clampTiles(count);
  const gap = Math.max(0, wanted);
  if (tiles === 0) return { frames: [], contentHeight: box.h, scrolls: false };
  const portrait = form === 'portrait';
  const frames = portrait
    ? portraitFrames(tiles, mode, box, gap)
    : mode === 'spotlight' && tiles > 1
      ? spotlightFrames(tiles, box, gap)
      : gridFrames(tiles, box, gap);
  if (full !== null && Number.isInteger(full) && full >= 0 && full < tiles) {
    // The others stay mounted beside the box, and play on.
    const away = frames.map((frame, index) => (index === full ? { x: 0, y: 0, ...box } : { ...frame, x: -2 * box.w }));
    return { frames: away, contentHeight: box.h, scrolls: false };
  }
  const contentHeight = portrait ? Math.max(...frames.map(({ y, h }) => y + h)) : box.h;
  return { frames, contentHeight, scrolls: contentHeight > box.h };
}

const centre = ({ x, y, w, h }: TileFrame) => ({ x: x + w / 2, y: y + h / 2 });

/** The nearest tile whose centre lies in the direction. */
export function neighbour(frames: readonly TileFrame[], index: number, direction: Direction): number | null {
  const own = frames[index];
  if (!own) return null;
  const from = centre(own);
  let best: number | null = null;
  let nearest = Number.POSITIVE_INFINITY;
  frames.forEach((frame, other) => {
    if (other === index) return;
    const to = centre(frame);
    const ahead = { left: from.x - to.x, right: to.x - from.x, up: from.y - to.y, down: to.y - from.y }[direction];
    const distance = Math.hypot(to.x - from.x, to.y - from.y);
    if (ahead <= NEIGHBOUR_THRESHOLD || distance >= nearest) return;
    best = other;
    nearest = distance;
  });
  return best;
}
