import { crumbStart } from '../reports/play-crumbs';
import { isWebAddress } from '../signal/signal-headers';
import { type FreezeAct, freezeMoved, freezeRearm, freezeStep, freezeWatch } from './freeze-step';
import { linkCheck } from './link-check';

/** How long the last reported live window counts. */
const WINDOW_FRESH_MS = 12_000;

/** The playback at the latest draw. */
export interface FreezeScene {
  url: string | null;
  /** The system engine plays. */
  native: boolean;
  live: boolean;
  running: boolean;
  framed: boolean;
  buffering: boolean;
  vlcReady: boolean;
  relinkedAt: () => number | null;
  onJolt: (to: number) => void;
  onVlc: () => void;
  onRelink: () => void;
  onGiveUp: (linkDown: boolean) => void;
}

export interface FreezePorts {
  now: () => number;
  unplugged: () => boolean;
  probeReach: () => Promise<boolean>;
}

/** What was last heard of the playback, in seconds. */
interface Seen {
  pos: number;
  dur: number;
  /** The position up to which the engine has data. */
  bufferedSec: number | null;
  at: number;
}

/** After a seek out of what is buffered, nothing is known to lie ahead. */
export function seenAfterSeek(seen: Seen, pos: number): Seen {
  const { bufferedSec } = seen;
  const within = bufferedSec === null || (pos >= seen.pos && pos <= bufferedSec);
  return { ...seen, pos, bufferedSec: within ? bufferedSec : pos };
}

/** Watches one mount for a picture that stands still, and hands out what may move it again. */
export function keepFromFreezing(
  scene: () => FreezeScene,
  { now, unplugged, probeReach }: FreezePorts,
  publish: (stalled: boolean) => void,
) {
  const link = linkCheck(probeReach);
  let watch = freezeWatch(now());
  let seen: Seen = { pos: 0, dur: 0, bufferedSec: null, at: 0 };

  const keep = (next: typeof watch) => {
    const before = watch.frozenAt !== null;
    watch = next;
    const stalled = next.frozenAt !== null;
    if (stalled !== before) publish(stalled);
  };

  const perform = (act: FreezeAct, linkDown: boolean) => {
    if (act.type === 'none') return;
    crumbStart('stuck picture', { step: act.type, posSec: Math.round(seen.pos) });
    const { onJolt, onVlc, onRelink, onGiveUp } = scene();
    if (act.type === 'vlc') onVlc();
    else if (act.type === 'relink') onRelink();
    else if (act.type === 'giveUp') onGiveUp(linkDown);
    else onJolt(act.to);
  };

  return {
    tick: () => {
      const { url, relinkedAt, ...playback } = scene();
      const { pos, dur, bufferedSec, at } = seen;
      const remote = isWebAddress(url);
      const linkDown = remote && link.isDown(unplugged());
      const step = freezeStep(watch, {
        ...playback,
        now: now(),
        remote,
        pos,
        dur,
        bufferedSec,
        windowSec: now() - at < WINDOW_FRESH_MS ? dur : null,
        linkDown,
        relinkedAt: relinkedAt(),
      });
      keep(step.watch);
      if (step.confirmed && remote) link.send();
      perform(step.act, linkDown);
    },
    onMoved: (pos: number, dur: number, bufferedSec?: number | null) => {
      seen = { pos, dur, bufferedSec: bufferedSec ?? null, at: now() };
      keep(freezeMoved(watch, pos, now(), scene().live));
    },
    /** A seek that the watch didn't ask for. */
    onSeek: (target: number) => {
      seen = seenAfterSeek(seen, target);
      keep(freezeRearm(watch, now()));
    },
  };
}
