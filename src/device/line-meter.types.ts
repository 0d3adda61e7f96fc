export interface LineProbe {
  url: string;
  /** Most bytes read of the body; what is read is dropped at once. */
  maxBytes: number;
  /** Leading bytes that don't count for the rate. */
  skipBytes?: number;
  /** For the whole measurement. */
  timeoutMs: number;
  /** Names the caller's measurements for `abort`. */
  group: string;
}

export interface LineReading {
  status: number;
  /** To the first byte of the body, or to the end of an empty one. */
  firstByteMs: number;
  /** Megabits per second, as far as it was read; null when nothing counts. */
  mbps: number | null;
}

/** Measures how fast an address can be read, past every cache. */
export interface LineMeter {
  /** Null when there was no answer in time, or the group was ended. */
  measure(probe: LineProbe): Promise<LineReading | null>;
  abort(group: string): void;
}
