import { plainPath } from '@/cameras/snapshots';
import type { TimelineDay, TimelineSegment } from '@/cameras/timeline';
import { dateFormat, twoDigits } from '@/foundation';

const MS_PER_SECOND = 1000;
const WEEKDAY = { weekday: 'short' } as const;

export function startupParts(ms: number): { unit: 'ms' | 's'; value: string } {
  if (ms < MS_PER_SECOND) return { unit: 'ms', value: `${Math.round(ms)}` };
  return { unit: 's', value: (ms / MS_PER_SECOND).toFixed(1) };
}

/** Rows of so many; what the last one lacks is null. */
export function gridRows<Item>(items: readonly Item[], perRow: number): (Item | null)[][] {
  const size = Math.max(1, Math.floor(perRow));
  return Array.from({ length: Math.ceil(items.length / size) }, (_, row) =>
    Array.from({ length: size }, (_, column) => items[row * size + column] ?? null),
  );
}

/** "MON 07" */
export function dayChipLabel({ start, date }: TimelineDay, language?: string): string {
  const format = dateFormat(language, WEEKDAY);
  const weekday = format.format(start).replace(/[.,]/g, '').trim();
  return `${weekday.toLocaleUpperCase(format.resolvedOptions().locale)} ${twoDigits(date)}`;
}

/** The chosen day as long as it is there, else the newest. The days come oldest first. */
export function pickTimelineDay(days: readonly TimelineDay[], chosen: string | null): TimelineDay | null {
  return days.find(({ key }) => key === chosen) ?? days.at(-1) ?? null;
}

/** Where a recording lies on its lane: never too narrow to be seen, and never past the lane's end. */
export function segmentBox(
  { startFrac, endFrac }: Pick<TimelineSegment, 'startFrac' | 'endFrac'>,
  laneWidth: number,
  leastWidth: number,
): { left: number; width: number } {
  if (laneWidth <= 0) return { left: 0, width: 0 };
  const width = Math.min(laneWidth, Math.max(leastWidth, (endFrac - startFrac) * laneWidth));
  return { left: Math.min(Math.max(0, startFrac * laneWidth), laneWidth - width), width };
}

/** The folder of the stills may have moved since a path was stored; the file's name stays. */
export function snapshotLocalPath(directory: string | null | undefined, path: string): string {
  const stored = plainPath(path);
  if (!directory) return stored;
  return `${plainPath(directory).replace(/\/+$/, '')}/${stored.slice(stored.lastIndexOf('/') + 1)}`;
}

export const snapshotUri = (directory: string | null | undefined, path: string): string =>
  `file://${snapshotLocalPath(directory, path)}`;
