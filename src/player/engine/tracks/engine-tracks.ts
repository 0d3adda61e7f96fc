import { useMemo, useRef, useState } from 'react';
import type { PlayEngine } from '../projector.types';
import { type EngineTracks, NO_TRACKS } from '../signal/engine-events';

interface MountFacts {
  mount: string;
  engine: PlayEngine | null;
  tracks: EngineTracks;
}

/** What the surface of one mount tells of itself. Reports of an earlier mount are dropped, however late they come. */
export function useEngineTracks(mount: string) {
  const [facts, setFacts] = useState<MountFacts>({ mount, engine: null, tracks: NO_TRACKS });
  const current = useRef(mount);
  // While drawing: the surface tells its engine before any effect of this function runs.
  current.current = mount;
  const handlers = useMemo(() => {
    const step = (next: (now: MountFacts) => MountFacts) => {
      if (current.current !== mount) return;
      setFacts((now) => next(now.mount === mount ? now : { mount, engine: null, tracks: NO_TRACKS }));
    };
    return {
      onEngine: (engine: PlayEngine) =>
        step((now) => {
          if (now.engine === engine) return now;
          return { ...now, engine, tracks: now.engine === null ? now.tracks : NO_TRACKS };
        }),
      onTracks: (tracks: EngineTracks) => step((now) => ({ ...now, tracks })),
    };
  }, [mount]);
  const seen = facts.mount === mount;
  return { engine: seen ? facts.engine : null, tracks: seen ? facts.tracks : NO_TRACKS, ...handlers };
}
