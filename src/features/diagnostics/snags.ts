import type { ComponentType } from 'react';

/** What a problem report is about, as the player tells it. */
export interface SnagSubject {
  kind: 'movie' | 'tvshow' | 'livetv' | 'fixture' | 'liveFixture';
  id: string | number;
  name: string | null;
  /** Season and episode of a series. */
  arc?: number;
  chapter?: number;
}

export interface SnagTrack {
  id: string;
  kind: 'audio' | 'text';
  language: string | null;
  label: string;
  source: 'manifest';
}

/** What can be complained about. */
export interface SnagScope {
  live: boolean;
  episodic: boolean;
  tracks: SnagTrack[];
}

/** How it plays at the moment of the report. */
export interface SnagPlayback {
  positionSec: number | null;
  durationSec: number | null;
  activeAudioId: string | null;
  activeTextId: string | null;
  tracks: SnagTrack[];
}

export interface SnagContext {
  subject: SnagSubject;
  captionOffsetMs: number;
  playback: SnagPlayback;
}

/** The servers that a report's line test measures. */
export type SnagSide = 'vod' | 'live' | 'sport';
export type SnagStallState = 'idle' | 'testing' | 'sending' | 'sent' | 'failed';

/** What every automatic report says. */
export interface SnagBase {
  subject: SnagSubject;
  playback: SnagPlayback;
  error: string | null;
  failure: { reason: SnagSide; engine: string; code: null; message: string | null } | null;
}

export interface AutoSnagOptions {
  showingKey: string;
  side: SnagSide;
  faulted: boolean;
  stalled: boolean;
  lastSeekAt: () => number | null;
  base: (kind: 'fault' | 'stall') => SnagBase;
  playbackClass: () => string;
}

export interface SnagPanelProps {
  open: boolean;
  scope: SnagScope;
  side: SnagSide;
  context: () => SnagContext;
  playbackClass: () => string;
  onClose: () => void;
}

type Translate = (key: string, values?: Record<string, string>) => string;

const STALL_TEXT: Partial<Record<SnagStallState, string>> = { testing: 'qf1hwrlg', sending: 'qfxt3mzt' };
const NOTHING_FILED: { faultId: string | null; stall: SnagStallState } = { faultId: null, stall: 'idle' };

/** The dialog for reports by hand. As long as there is none, nothing offers it. */
export const SnagPanel = null as ComponentType<SnagPanelProps> | null;

/** Files reports about faults and stalls by itself, as soon as there is somebody to send them to. */
export function useAutoSnag(_options: AutoSnagOptions): typeof NOTHING_FILED {
  return NOTHING_FILED;
}

/** The number of the report that the fault of a screen files by itself, likewise. */
export function useScreenSnag(_where: string, _fault: Error | null, _playbackClass: () => string): string | null {
  return null;
}

export function stallNote(t: Translate, stall: SnagStallState): string | null {
  const key = STALL_TEXT[stall];
  return key ? t(key) : null;
}

export const reportIdText = (t: Translate, id: string | null): string | null => (id ? t('q5hylqij', { id }) : null);
