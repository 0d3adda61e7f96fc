import { type RefObject, useEffect, useState } from 'react';
import { useLatest } from '@/foundation';
import { makeCell } from '@/player/engine/cell';
import type { SightHandle } from '@/player/engine/signal/sight-signal.types';

interface ClipPlayInputs {
  signal: RefObject<SightHandle | null>;
  /** Another screen plays the recording. */
  casting: boolean;
  /** Where that screen stopped, in seconds. */
  resumeSec?: number;
  /** Brings the controls back. */
  beat: () => void;
}

/** Where a recording stands, and the ways to move in it. Only who listens to `time` is drawn as it goes on. */
export function useClipPlay({ signal, casting, resumeSec, beat }: ClipPlayInputs) {
  const [playing, setPlaying] = useState(true);
  const latest = useLatest({ playing, beat });
  const [play] = useState(() => {
    /** Seconds; the duration is 0 until it is known. */
    const time = makeCell({ position: 0, duration: 0 });
    let ended = false;
    let resumeAt: number | null = null;
    let heldPlaying = true;

    const seek = (sec: number) => {
      const { duration } = time.now();
      const position = Math.min(duration, Math.max(0, sec));
      signal.current?.jump(position);
      time.set({ position, duration });
      ended = false;
    };
    return {
      time,
      seek,
      toggle: () => {
        latest.current.beat();
        if (!latest.current.playing && ended) seek(0);
        setPlaying(!latest.current.playing);
      },
      jumpBy: (sec: number) => {
        latest.current.beat();
        seek(time.now().position + sec);
      },
      beginGlide: () => {
        heldPlaying = latest.current.playing;
        latest.current.beat();
        setPlaying(false);
      },
      endGlide: (share: number) => {
        seek(share * time.now().duration);
        if (heldPlaying) setPlaying(true);
        latest.current.beat();
      },
      resume: (sec: number) => {
        resumeAt = sec;
        setPlaying(true);
      },
      reports: {
        onProgress: (position: number, duration: number) => {
          time.set({ position, duration });
          if (resumeAt === null || duration <= 0) return;
          const target = resumeAt;
          resumeAt = null;
          seek(target);
        },
        onEnd: () => {
          ended = true;
          setPlaying(false);
          latest.current.beat();
        },
        onPlayState: setPlaying,
      },
    };
  });

  /** Whether another screen played at the last draw. */
  const [cast, setCast] = useState(casting);
  useEffect(() => {
    if (cast && !casting && resumeSec !== undefined) play.resume(resumeSec);
    setCast(casting);
  }, [cast, casting, resumeSec, play]);

  return { playing, ...play };
}

export type ClipPlay = ReturnType<typeof useClipPlay>;
