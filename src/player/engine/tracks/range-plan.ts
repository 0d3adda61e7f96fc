import { useCallback, useMemo, useRef } from 'react';
import type { ShowingKind } from '../showing.types';
import { type LadderFacts, mountLadder, NO_LADDER } from '../signal/engine-options';
import { openingRange } from '../stream/auto-rates';
import {
  capRestarts,
  type Grade,
  gradeKey,
  gradesFromTracks,
  gradesFromVariants,
  heldCap,
  pickableGrades,
} from '../stream/grades';
import { type MasterLoad, useHlsMaster } from '../stream/master';
import {
  alertNoHdr,
  bothRanges,
  type PictureRange,
  rangeable,
  rangeLock,
  rangeRestarts,
  useMasterHold,
  wantedRange,
} from '../stream/picture-range';
import { markScreenNoHdr, useScreenHdr } from '../stream/screen-hdr';
import type { useEngineTracks } from './engine-tracks';
import { useKeptState } from './kept-state';

/** What was decided when a stream was mounted; it holds until the next mount. */
export interface MountPlan {
  range: PictureRange | null;
  ladder: LadderFacts;
  /** Bits per second; 0 for none. */
  cap: number;
}

export interface RangeStatus {
  /** Nothing may be mounted yet. */
  holding: boolean;
  mounted: PictureRange | null;
  /** The mount no longer fits what is wanted. */
  restarts: boolean;
  /** The whole master plays in spite of a range; only other platforms need it. */
  plain: boolean;
  dropHdr: () => void;
}

interface RangePlanInput {
  showingKey: string;
  kind: ShowingKind;
  url: string | null;
  mount: string;
  framed: boolean;
  surface: Pick<ReturnType<typeof useEngineTracks>, 'engine' | 'tracks'>;
}

interface RangePlan {
  load: MasterLoad;
  plan: MountPlan | null;
  range: RangeStatus;
  /** What the viewer can choose from. */
  offered: Grade[];
  /** The chosen grade, while it can be had. */
  grade: Grade | null;
  two: boolean;
  auto: PictureRange | null;
  lock: 'device' | null;
  hdr: boolean | null;
  setAuto: (range: PictureRange) => void;
  setGradePick: (key: string | null) => void;
}

/** Decides picture range and bit-rate cap of each mount, and notices when a mount has to be made again. */
export function useRangePlan({ showingKey, kind, url, mount, framed, surface }: RangePlanInput): RangePlan {
  const { engine, tracks } = surface;
  const load = useHlsMaster(url);
  const screen = useScreenHdr();
  const choosesRange = rangeable(kind, url);
  const { variants } = load.master;
  const two = choosesRange && bothRanges(variants);
  const lock = two ? rangeLock(screen.hdr) : null;

  const ladder = useMemo(
    () => pickableGrades(two ? gradesFromVariants(variants) : gradesFromTracks(tracks.video)),
    [two, variants, tracks],
  );
  const offered = engine !== 'vlc' && ladder.length > 1 ? ladder : [];
  const [gradePick, setGradePick] = useKeptState<string | null>(showingKey, null);
  const grade = offered.find((option) => gradeKey(option) === gradePick && !(option.hdr && lock)) ?? null;

  const [keptCap, keepCap] = useKeptState(showingKey, 0);
  const cap = engine === 'vlc' ? keptCap : heldCap(keptCap, { chosen: gradePick, ladderIn: ladder.length > 0, grade });
  if (cap !== keptCap) keepCap(cap);

  const [keptAuto, setAuto] = useKeptState<PictureRange | null>(showingKey, null);
  const auto = keptAuto ?? (two ? openingRange() : null);
  if (auto !== keptAuto && auto) setAuto(auto);
  const chosen = grade && (grade.hdr ? 'hdr' : 'sdr');
  const wanted = wantedRange({ two, lock, chosen, auto });

  const holding = useMasterHold(url, choosesRange && !(load.settled && screen.settled));
  const kept = useRef<{ mount: string; plan: MountPlan } | null>(null);
  if (kept.current?.mount !== mount) kept.current = null;
  if (!kept.current && url && !holding) {
    const ladder = mountLadder(variants, wanted, gradePick, lock !== null);
    kept.current = { mount, plan: { range: wanted, ladder, cap } };
  }
  const plan = kept.current?.plan ?? null;

  const hdrGrade = grade?.hdr === true;
  const dropHdr = useCallback(() => {
    setAuto('sdr');
    if (!hdrGrade) return;
    markScreenNoHdr();
    setGradePick(null);
    alertNoHdr();
  }, [hdrGrade, setAuto, setGradePick]);

  const mounted = plan?.range ?? null;
  const outdated =
    plan !== null &&
    (rangeRestarts(mounted, wanted, { pressed: grade !== null, locked: lock !== null, framed }) ||
      capRestarts('android', plan.cap, cap));
  return {
    load,
    plan,
    range: { holding, mounted, restarts: !holding && outdated, plain: false, dropHdr },
    offered,
    grade,
    two,
    auto,
    lock,
    hdr: screen.hdr,
    setAuto,
    setGradePick,
  };
}

export const ladderOf = (plan: MountPlan | null): LadderFacts => plan?.ladder ?? NO_LADDER;
