import { type PeekFrame, peekAt } from './peek-track';

interface Size {
  width: number;
  height: number;
}

export interface PeekSheets {
  /** How far the regions of each picture reach. */
  own: ReadonlyMap<string, Size>;
  grid: Size | null;
}

interface PeekTile extends Size {
  index: number;
  /** Its place beside the current one. */
  slot: number;
}

interface PeekRow {
  tiles: PeekTile[];
  left: number;
  width: number;
}

const isRegion = ({ w, h }: PeekFrame) => w > 0 && h > 0;

function peekAspect(frames: readonly PeekFrame[]): number | null {
  const region = frames.find(isRegion);
  return region ? region.w / region.h : null;
}

export function peekSheets(frames: readonly PeekFrame[]): PeekSheets {
  const own = new Map<string, Size>();
  const wider = (size: Size | null | undefined, width: number, height: number): Size => ({
    width: Math.max(size?.width ?? 0, width),
    height: Math.max(size?.height ?? 0, height),
  });
  let grid: Size | null = null;
  for (const { url, x, y, w, h } of frames.filter(isRegion)) {
    own.set(url, wider(own.get(url), x + w, y + h));
    grid = wider(grid, x + w, y + h);
  }
  return { own, grid };
}

/** A sheet that measures smaller than its regions claim counts as one of the common size. */
export function sheetSize({ own, grid }: PeekSheets, url: string, measured: Size | null): Size | null {
  const { width, height } = own.get(url) ?? { width: 1, height: 1 };
  return measured && measured.width >= width && measured.height >= height ? measured : grid;
}

/** Where the whole sheet is drawn so that the region fills the box. */
export function tileCrop({ x, y, w, h }: PeekFrame, sheet: Size, box: Size): Size & { left: number; top: number } {
  const scale = Math.max(box.width / w, box.height / h);
  return {
    left: -x * scale - (w * scale - box.width) / 2,
    top: -y * scale - (h * scale - box.height) / 2,
    width: sheet.width * scale,
    height: sheet.height * scale,
  };
}

export function sheetsToWarm(frames: readonly PeekFrame[], warmed: ReadonlySet<string>): string[] {
  return [...new Set(frames.map(({ url }) => url))].filter((url) => !warmed.has(url));
}

/** The strip over the bar: the current thumbnail above its place, smaller neighbours beside it. */
export function peekRow({
  frames,
  sec,
  fraction,
  barWidth,
  tile,
  reach,
  sideScale,
  gap,
}: {
  frames: readonly PeekFrame[];
  sec: number;
  /** The place on the bar, from 0 to 1. */
  fraction: number;
  barWidth: number;
  /** The largest size of the current thumbnail. */
  tile: Size;
  reach: number;
  sideScale: number;
  gap: number;
}): PeekRow | null {
  const current = peekAt(frames, sec);
  if (current < 0 || !(barWidth > 0)) return null;
  const aspect = peekAspect(frames) ?? tile.width / tile.height;
  const width = Math.round(Math.min(tile.width, tile.height * aspect, barWidth));
  const centre = { width, height: Math.round(width / aspect) };
  const side = { width: Math.round(centre.width * sideScale), height: Math.round(centre.height * sideScale) };
  const room = Math.floor((barWidth - centre.width) / (2 * (side.width + gap)));
  const each = Math.max(0, Math.min(reach, room));

  const tiles: PeekTile[] = [];
  for (let index = Math.max(0, current - each); index <= Math.min(current + each, frames.length - 1); index++) {
    tiles.push({ index, slot: index - current, ...(index === current ? centre : side) });
  }
  const before = tiles.filter(({ slot }) => slot < 0).length * (side.width + gap);
  const total = tiles.reduce((sum, each) => sum + each.width, gap * (tiles.length - 1));
  const over = Math.max(0, Math.min(fraction, 1)) * barWidth;
  return { tiles, left: Math.max(0, Math.min(barWidth - total, over - before - centre.width / 2)), width: total };
}
