import type { Grade } from '../stream/grades';
import type { PictureRange } from '../stream/picture-range';
import type { ScriptOption } from './captions';

export interface VoiceOption {
  /** The engine's own track index. */
  index: number;
  language: string | null;
  title: string | null;
  channels: string | null;
}

/** Everything a viewer can pick for a running stream. */
export interface PickMenu {
  live: boolean;
  voices: VoiceOption[];
  voice: number | null;
  voiceDefault: string | null;
  scripts: ScriptOption[];
  script: number | 'off';
  scriptDefault: string | null;
  /** The HTTP status with which the preferred captions are refused. */
  scriptBlocked: number | null;
  grades: Grade[];
  /** Null means automatic. */
  grade: string | null;
  autoScreenRange: PictureRange | null;
  gradeLock: 'device' | null;
  hdrOffered: boolean;
  rate: number;
}

export type PickKind = 'voice' | 'script' | 'grade' | 'pace';

export interface PickControls {
  menu: PickMenu;
  captionSize: number;
  /** Seconds. */
  captionDelay: number;
  /** Only the second engine can delay captions. */
  delayable: boolean;
  pick(kind: PickKind, key: string): void;
  star(kind: PickKind, key: string): void;
  stepCaptionSize(step: number): void;
  stepCaptionDelay(step: number): void;
  resetCaptionDelay(): void;
}

/** One row of a picker. */
export interface PickRow {
  key: string;
  label: string;
  note?: string;
  selected: boolean;
  disabled?: boolean;
  /** Absent where nothing can be made the default. */
  starred?: boolean;
  starLabel?: string;
}
