import type { VideoTrackRow } from '../signal/engine-events';
import type { HlsVariant } from './master';

/** Picture heights by which qualities are named, in the order in which they are tried. */
const GRADE_CLASSES = [240, 360, 480, 576, 720, 1080, 1440, 2160, 4320] as const;
const CLASS_TOLERANCE = 0.1;

export interface Grade {
  height: number;
  /** The highest rate among its streams, in bits per second. */
  peak: number | null;
  hdr?: true;
}

interface Rung {
  cls: number | null;
  rate: number | null;
  hdr?: boolean;
}

/** A picture cut at top and bottom counts by its width. */
export function gradeClass(width: number | null, height: number | null): number | null {
  const [w, h] = [width ?? 0, height ?? 0];
  const effective = Math.max(w && h ? Math.min(w, h) : h, (Math.max(w, h) * 9) / 16);
  if (effective === 0) return null;
  return GRADE_CLASSES.find((cls) => Math.abs(effective - cls) <= cls * CLASS_TOLERANCE) ?? Math.round(effective);
}

export const gradeKey = ({ height, hdr }: Grade): string => `${height}${hdr ? 'h' : ''}`;

export const gradeLabel = (height: number): string => `${height}p`;

function gradesOf(rungs: readonly Rung[]): Grade[] {
  const grades = new Map<string, Grade>();
  for (const { cls, rate, hdr } of rungs) {
    if (cls === null) continue;
    const grade: Grade = { height: cls, peak: rate, ...(hdr && { hdr: true }) };
    const known = grades.get(gradeKey(grade));
    if (!known) grades.set(gradeKey(grade), grade);
    else if ((rate ?? 0) > (known.peak ?? 0)) known.peak = rate;
  }
  return [...grades.values()].sort(
    (one, other) => other.height - one.height || Number(other.hdr ?? false) - Number(one.hdr ?? false),
  );
}

export function gradesFromVariants(variants: readonly HlsVariant[]): Grade[] {
  return gradesOf(
    variants.map(({ width, height, bandwidth, hdr }) => ({ cls: gradeClass(width, height), rate: bandwidth, hdr })),
  );
}

export function gradesFromTracks(tracks: readonly VideoTrackRow[]): Grade[] {
  return gradesOf(tracks.map(({ width, height, bitrate }) => ({ cls: gradeClass(width, height), rate: bitrate })));
}

export const pickableGrades = (grades: readonly Grade[]): Grade[] => grades.filter(({ peak }) => (peak ?? 0) > 0);

const AUTOMATIC = { type: 'auto' } as const;

/** A cap as the video surface takes it; 0 for none. */
export function capSignal(maxBitRate: number): { selectedVideoTrack: typeof AUTOMATIC; maxBitRate: number } {
  return { selectedVideoTrack: AUTOMATIC, maxBitRate };
}

/** A chosen grade keeps its cap while a fresh mount has not told its tracks yet. */
export function heldCap(
  previous: number,
  { chosen, ladderIn, grade }: { chosen: string | null; ladderIn: boolean; grade: Grade | null },
): number {
  if (!chosen) return 0;
  return ladderIn ? (grade?.peak ?? 0) : previous;
}

/** Whether a new cap needs a new mount. */
export function capRestarts(platform: string, frozen: number | null, cap: number): boolean {
  return platform === 'android' && frozen !== null && frozen !== cap;
}
