import { AUTO_LABEL } from './auto';
import { SNAG_GROUP_COPY, SNAG_REASON_COPY as TEXT } from './copy';
import type { SnagScope, SnagTrack } from './snag.types';

export type SnagGroup = keyof typeof SNAG_GROUP_COPY;

/** Labels are tokens of the service's own words, which travel in a report; the texts are what viewers read. */
interface SnagWord {
  label: string;
  textKey: string;
}

export interface SnagReason extends SnagWord {
  group: SnagGroup;
  liveOnly?: boolean;
  onDemandOnly?: boolean;
  episodicOnly?: boolean;
  /** It concerns one track of this kind. */
  target?: SnagTrack['kind'];
  qualifiers?: readonly SnagWord[];
  /** The report says by how much the captions are shifted. */
  carriesOffset?: boolean;
  /** The line is measured before it is sent. */
  runsTests?: boolean;
  takesNote?: boolean;
}

/** In the order in which they are offered. */
const SNAG_GROUPS = Object.keys(SNAG_GROUP_COPY) as SnagGroup[];

/** In the order in which they are offered. */
const SNAG_REASONS: readonly SnagReason[] = [
  { label: 'zlukbrzot9', textKey: TEXT.otherTitle, group: 'wrongVideo' },
  { label: 'zlj75d1o3t', textKey: TEXT.otherChapter, group: 'wrongVideo', episodicOnly: true },
  {
    label: 'zl3gckphfb',
    textKey: TEXT.partMissing,
    group: 'wrongVideo',
    onDemandOnly: true,
    qualifiers: [
      { label: 'zlwuf6zkym', textKey: TEXT.beginning },
      { label: 'zlwuwpcxjv', textKey: TEXT.middle },
      { label: 'zlswui6jwq', textKey: TEXT.end },
    ],
  },
  { label: 'zl7zr1priq', textKey: TEXT.voiceLanguage, group: 'audio', target: 'audio' },
  {
    label: 'zlts4id8uc',
    textKey: TEXT.voiceOffset,
    group: 'audio',
    target: 'audio',
    qualifiers: [
      { label: 'zlhlark3b7', textKey: TEXT.early },
      { label: 'zlo6aof3vp', textKey: TEXT.late },
    ],
  },
  {
    label: 'zlc4t2d18f',
    textKey: TEXT.poorSound,
    group: 'audio',
    target: 'audio',
    qualifiers: [
      { label: 'zle6gfgvw9', textKey: TEXT.silent },
      { label: 'zlosvaq9o0', textKey: TEXT.quiet },
      { label: 'zll0i3pmlk', textKey: TEXT.crackling },
      { label: 'zl8uomtj3j', textKey: TEXT.breaksOff },
    ],
  },
  { label: 'zl9m031565', textKey: TEXT.scriptLanguage, group: 'captions', target: 'text' },
  { label: 'zld68gglr1', textKey: TEXT.scriptMistakes, group: 'captions', target: 'text' },
  { label: 'zlco4l8b6l', textKey: TEXT.scriptOffset, group: 'captions', target: 'text', carriesOffset: true },
  {
    label: AUTO_LABEL.stall,
    textKey: TEXT.buffering,
    group: 'buffering',
    runsTests: true,
    qualifiers: [
      { label: 'zlvvpn5pvr', textKey: TEXT.atStart },
      { label: 'zldnw5ui5z', textKey: TEXT.nowAndThen },
      { label: 'zl1e3f5ew1', textKey: TEXT.always },
    ],
  },
  {
    label: 'zlo3922s92',
    textKey: TEXT.poorPicture,
    group: 'picture',
    qualifiers: [
      { label: 'zlamz3ywh5', textKey: TEXT.black },
      { label: 'zl164gtrbp', textKey: TEXT.frozen },
      { label: 'zl2ymz368u', textKey: TEXT.blurred },
      { label: 'zll27w2tho', textKey: TEXT.misshapen },
    ],
  },
  { label: 'zlosf6sxrf', textKey: TEXT.otherStation, group: 'station', liveOnly: true },
  {
    label: 'zl70jj2cay',
    textKey: TEXT.wrongGuide,
    group: 'station',
    liveOnly: true,
    qualifiers: [
      { label: 'zl0f0tli6j', textKey: TEXT.times },
      { label: 'zl03c4vweq', textKey: TEXT.titles },
      { label: 'zl438q2nl7', textKey: TEXT.nothingListed },
    ],
  },
  { label: 'zluvjpjry1', textKey: TEXT.other, group: 'other', takesNote: true },
];

export const reasonByLabel = (label: string | null): SnagReason | null =>
  SNAG_REASONS.find((reason) => reason.label === label) ?? null;

/** What can be wrong with what plays. */
export function reasonsFor({ live, episodic, tracks }: SnagScope): SnagReason[] {
  return SNAG_REASONS.filter(
    ({ liveOnly, onDemandOnly, episodicOnly, target }) =>
      !(liveOnly && !live) &&
      !(onDemandOnly && live) &&
      !(episodicOnly && !episodic) &&
      (!target || tracks.some(({ kind }) => kind === target)),
  );
}

/** A group without a reason isn't offered. */
export function groupChoices(scope: SnagScope): SnagGroup[] {
  const offered = new Set(reasonsFor(scope).map(({ group }) => group));
  return SNAG_GROUPS.filter((group) => offered.has(group));
}

export const reasonChoices = (group: SnagGroup | null, scope: SnagScope): SnagReason[] =>
  reasonsFor(scope).filter((reason) => reason.group === group);

export const targetsFor = (reason: SnagReason | null, { tracks }: SnagScope): SnagTrack[] =>
  tracks.filter(({ kind }) => kind === reason?.target);

/** Among the reason's own tracks: a voice and a caption track may have the same number. */
export const chosenTarget = (trackId: string | null, reason: SnagReason | null, scope: SnagScope): SnagTrack | null =>
  targetsFor(reason, scope).find(({ id }) => id === trackId) ?? null;
