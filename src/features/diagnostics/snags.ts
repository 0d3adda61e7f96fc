import { SNAG_COPY } from './copy';
import type { Side, Sounding } from './outposts';
import type { SnagBase, SnagDraft, SnagResult, SnagStallState } from './snag.types';

/** The line tests of automatic reports, which a dialog's own tests don't end. */
export const AUTO_SNAG_GROUP = 'snag-auto';

export interface SnagPost {
  /** Null when the report could not even be written. */
  post: (draft: SnagDraft) => Promise<SnagResult | null>;
  /** There is somebody to send reports to. */
  ready: boolean;
}

export interface IncidentTest {
  run: (side: Side) => Promise<readonly Sounding[]>;
  stop: () => void;
}

export interface AutoSnagOptions extends SnagPost {
  showingKey: string;
  side: Side;
  faulted: boolean;
  stalled: boolean;
  lastSeekAt: () => number | null;
  base: (kind: 'fault' | 'stall') => SnagBase | null;
  test: IncidentTest['run'];
  stopTest: IncidentTest['stop'];
}

export interface AutoSnag {
  faultId: string | null;
  stall: SnagStallState;
}

type Translate = (key: string, values?: Record<string, string>) => string;

const NOBODY: SnagPost = { post: async () => null, ready: false };
const NO_TEST: IncidentTest = { run: async () => [], stop: () => {} };
const NOTHING_FILED: AutoSnag = { faultId: null, stall: 'idle' };

/** Sends reports, as soon as there is somebody to send them to. */
export const useSnagPost = (_playbackClass: () => string): SnagPost => NOBODY;

/** Measures the line to the servers that play, as soon as there is a line meter. */
export const useIncidentTest = (_group: string): IncidentTest => NO_TEST;

/** Files reports about faults and stalls by itself, as soon as they can be sent. */
export const useAutoSnag = (_options: AutoSnagOptions): AutoSnag => NOTHING_FILED;

/** The number of the report that the fault of a screen files by itself, likewise. */
export const useScreenSnag = (_where: string, _fault: Error | null, _playbackClass: () => string): string | null =>
  null;

export function stallNote(t: Translate, stall: SnagStallState): string | null {
  if (stall === 'testing') return t(SNAG_COPY.autoTesting);
  return stall === 'sending' ? t(SNAG_COPY.autoSending) : null;
}

export const reportIdText = (t: Translate, id: string | null): string | null =>
  id ? t(SNAG_COPY.reportId, { id }) : null;
