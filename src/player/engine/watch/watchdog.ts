import { useEffect, useMemo, useRef } from 'react';
import { AppState } from 'react-native';
import { useLatest } from '@/foundation';
import type { PlayEngine } from '../playback.types';
import { crumbStart } from '../reports/play-crumbs';
import type { WatchEvent } from '../signal/sight-signal.types';
import { frameGraceMs, frameStep, frameWatch, type Watched, type WatchTick } from './first-frame';
import { vlcStep, vlcWatch } from './vlc-watch';

const WATCH_TICK_MS = 1000;
/** How long to wait for the stream's server, which is asked why the second engine failed. */
export const VLC_FAULT_PROBE_MS = 3000;

interface WatchOwner {
  /** The playback is meant to play on screen now. */
  running: boolean;
  onFrameDue: () => void;
  onVlcDue: () => void;
}

interface WatchdogInput extends WatchOwner {
  mount: string | null;
  url: string | null;
  engine: PlayEngine | null;
}

interface Watchdog {
  onWatch(event: WatchEvent): void;
  onFramed(): void;
}

interface MountWatch extends Watchdog {
  tick(): void;
  stop(): void;
}

/** Asks a watch every second until it is over. */
function keepAsking<Watch extends { over: boolean }, Event>(
  first: Watch,
  step: (watch: Watch, event: Event | WatchTick) => Watched<Watch>,
  runs: () => boolean,
  onDue: () => void,
) {
  let watch = first;
  const take = (event: Event | WatchTick) => {
    const next = step(watch, event);
    watch = next.watch;
    if (watch.over) clearInterval(timer);
    if (next.due) onDue();
  };
  const tick = () => take({ type: 'tick', now: Date.now(), running: runs() });
  const timer = setInterval(tick, WATCH_TICK_MS);
  tick();
  return { take, tick, stop: () => clearInterval(timer) };
}

/** Watches one mount on one engine until its first picture. */
export function watchMount(url: string, engine: PlayEngine, owner: () => WatchOwner): MountWatch {
  const runs = () => owner().running && AppState.currentState === 'active';
  if (engine === 'vlc') {
    const { take, tick, stop } = keepAsking(vlcWatch(), vlcStep, runs, () => {
      crumbStart('second engine silent');
      owner().onVlcDue();
    });
    return {
      tick,
      stop,
      onWatch: ({ type }) => {
        if (type === 'vlc') take({ type: 'heard' });
      },
      onFramed: () => take({ type: 'framed' }),
    };
  }
  const { take, tick, stop } = keepAsking(frameWatch(frameGraceMs(url)), frameStep, runs, () => {
    crumbStart('no picture in time');
    owner().onFrameDue();
  });
  return {
    tick,
    stop,
    onWatch: ({ type }) => {
      // An engine that moves on shows something, whether it says so or not.
      if (type === 'picture' || type === 'moving') take({ type: 'picture' });
    },
    onFramed: () => {},
  };
}

/** Tells when a mount shows no picture in time, and when the second engine has gone silent. */
export function useWatchdog(input: WatchdogInput): Watchdog {
  const { mount, url, engine, running } = input;
  const owner = useLatest(input);
  const watch = useRef<MountWatch | null>(null);

  useEffect(() => {
    if (!mount || !url || !engine) return;
    const mine = watchMount(url, engine, () => owner.current);
    watch.current = mine;
    const comings = AppState.addEventListener('change', mine.tick);
    return () => {
      comings.remove();
      mine.stop();
      watch.current = null;
    };
  }, [mount, url, engine, owner]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a pause must not wait for the next second
  useEffect(() => watch.current?.tick(), [running]);

  return useMemo(
    () => ({
      onWatch: (event) => {
        if (event.type === 'loaded') crumbStart('engine ready', { width: event.width });
        watch.current?.onWatch(event);
      },
      onFramed: () => watch.current?.onFramed(),
    }),
    [],
  );
}
