import { isRecord } from '@/foundation';
import { mergeList, roamSame } from '@/state';
import { reviveClips, reviveSights } from './sight-records';
import type { Sight, SightClip } from './sights.types';

/** What a member's backend keeps for them. */
export interface MemberSettings {
  cameras: readonly Sight[];
  recordings: readonly SightClip[];
  /** Null follows the device; undefined until one is known. */
  language?: string | null;
}

/** A member's settings on this device. */
export interface MemberCopy extends MemberSettings {
  /** The backend hasn't taken all that was changed here. */
  unsent: boolean;
  /** What the backend last confirmed: whatever differs from it was changed here. Earlier releases kept none. */
  confirmed: MemberSettings | null;
}

export const NO_SETTINGS: MemberCopy = {
  cameras: [],
  recordings: [],
  language: undefined,
  unsent: false,
  confirmed: null,
};

function reviveSettings({ cameras, recordings, language }: Record<string, unknown>): MemberSettings {
  return {
    cameras: reviveSights(cameras),
    recordings: reviveClips(recordings),
    language: language === undefined || (typeof language === 'string' && language) ? language : null,
  };
}

export function reviveCopy(stored: Record<string, unknown>): MemberCopy {
  return {
    ...reviveSettings(stored),
    unsent: stored.unsent === true,
    confirmed: isRecord(stored.confirmed) ? reviveSettings(stored.confirmed) : null,
  };
}

interface Listed {
  id: string;
}

function mergeCopy(mine: MemberCopy, given: Record<string, unknown>): MemberCopy {
  const { confirmed, unsent } = mine;
  const theirs = reviveSettings(given);
  const merged = <Item extends Listed>(
    was: readonly Item[] | undefined,
    own: readonly Item[],
    there: readonly Item[],
  ) => {
    // An account that never had a list takes the one of this device.
    if (!Array.isArray(given.cameras)) return own;
    const known = new Set(there.map(({ id }) => id));
    const next = mergeList(was ?? (unsent ? null : own.filter(({ id }) => known.has(id))), own, there);
    // The same list for who shows it: most readings bring nothing new.
    return roamSame(next, own) ? own : next;
  };
  const settings: MemberSettings = {
    cameras: merged(confirmed?.cameras, mine.cameras, theirs.cameras),
    recordings: merged(confirmed?.recordings, mine.recordings, theirs.recordings),
    language: roamSame(mine.language, confirmed?.language) ? theirs.language : mine.language,
  };
  return { ...settings, unsent: !roamSame(settings, theirs), confirmed: theirs };
}

/** What the backend has taken from here, and what it had before. */
export interface SettingsWrite {
  before: MemberSettings;
  sent: MemberSettings;
}

/**
 * The backend's settings with what was changed on this device since it last confirmed a copy. Of the `recent` writes
 * another device may have taken something back unknowingly: that counts as changed here once more.
 */
export function mergeSettings(
  mine: MemberCopy,
  given: Record<string, unknown>,
  recent: readonly SettingsWrite[] = [],
): MemberCopy {
  const whole = recent.reduce(
    (there, { before, sent }) => ({ ...mergeCopy({ ...sent, unsent: true, confirmed: before }, there) }),
    given,
  );
  const merged = mergeCopy(mine, whole);
  const confirmed = reviveSettings(given);
  return { ...merged, confirmed, unsent: merged.unsent || !roamSame(reviveSettings(whole), confirmed) };
}
