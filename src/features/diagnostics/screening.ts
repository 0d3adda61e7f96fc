import { useEffect, useState } from 'react';
import { holdMedia } from '@/foundation';

export interface ScreeningFacts {
  /** Null while nothing is mounted. */
  mount: string | null;
  url: string | null;
  engine: 'native' | 'vlc' | null;
  title: string;
  playing: boolean;
  framed: boolean;
  buffering: boolean;
  fault: string | null;
}

export interface Screening {
  seeked: () => void;
  watch: (event: { type: string }) => void;
  lastSeekAt: () => number | null;
}

function makeScreening(): Screening & { begin: () => void } {
  let soughtAt: number | null = null;
  return {
    begin: () => {
      soughtAt = null;
    },
    seeked: () => {
      soughtAt = Date.now();
    },
    // The figures of a playback come with the problem reports that show them.
    watch: () => {},
    lastSeekAt: () => soughtAt,
  };
}

/** Follows a playback, and says that media is busy while it plays. */
export function useScreening({ mount, playing }: ScreeningFacts): Screening {
  const [screening] = useState(makeScreening);
  useEffect(() => {
    if (mount) screening.begin();
  }, [mount, screening]);
  const busy = mount !== null && playing;
  useEffect(() => (busy ? holdMedia() : undefined), [busy]);
  return screening;
}
