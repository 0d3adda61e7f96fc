export type SightEngine = 'auto' | 'native' | 'vlc';

export interface SightPrefs {
  /** Neither shown nor probed nor patrolled. */
  sleep: boolean;
  audio: boolean;
  record: boolean;
  /** "" is the device's own. */
  timezone: string;
  engine: SightEngine;
}

/** A camera. Records that were received keep what else they carry. */
export interface Sight {
  id: string;
  name: string;
  /** May carry a user name and a password. */
  url: string;
  /** The share code with which it was added, or one made of its first name and its address. */
  code: string;
  addedAt: number;
  settings: SightPrefs;
  /** Normalised; absent for a camera in no room. */
  room?: string;
}

/** What a code or an add form tells of a camera. */
export interface SightInput {
  name: string;
  url: string;
  code?: string;
  room?: string | null;
}

/** A recording of a camera. */
export interface SightClip {
  id: string;
  cameraId: string;
  cameraName: string;
  /** A web address, or a path on the device. */
  url: string;
  startedAt: number;
  durationSec: number;
  sizeBytes: number;
}
