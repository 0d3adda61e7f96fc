import { useMemo } from 'react';
import { hostNow } from '@/foundation';
import { useNow } from '../engine/on-air';
import { mapPlayTime } from '../engine/play-time';
import type { ProjectorState } from '../engine/projector.types';
import { AIRING_TICK_MS, airingAt } from '../engine/showing';
import type { RerunShowing, Showing, ShowingAiring, StationShowing } from '../engine/showing.types';
import type { EDGE_PILLS } from './copy';

/** How often the edge of a replay moves on. */
export const EDGE_TICK_MS = 10_000;

export type EdgePill = keyof typeof EDGE_PILLS;

/** How far a programme that is still on air can be replayed. */
export interface ReplayEdge {
  spanSec: number;
  edgeSec: number;
  share: number;
}

export interface EdgeAction {
  pill: EdgePill;
  run: () => void;
}

/** Replays a programme of a station; `backTo` is where the live pill returns. */
export function airingRerun(
  station: StationShowing,
  airing: ShowingAiring,
  backTo: StationShowing = station,
): RerunShowing | null {
  const { rerunId, startMs, endMs } = airing;
  if (rerunId === undefined) return null;
  return {
    kind: 'rerun',
    rerunId,
    title: airing.title.trim() || station.title,
    subtitle: station.title,
    backdropUrl: station.backdropUrl,
    aired: { startMs, endMs },
    backTo,
  };
}

export function fromTopAiring(showing: Showing, now: number): ShowingAiring | null {
  const airing = showing.kind === 'station' ? airingAt(showing.airings, now) : null;
  return airing?.rerunId === undefined ? null : airing;
}

export function edgePill(showing: Showing, now: number): EdgePill | null {
  if (showing.kind === 'rerun') return showing.backTo ? 'live' : null;
  return fromTopAiring(showing, now) ? 'top' : null;
}

/** Null once the programme is over: then it is a recording like any other. */
export function replayEdge(aired: RerunShowing['aired'], now: number): ReplayEdge | null {
  if (!aired || aired.endMs <= aired.startMs || now >= aired.endMs) return null;
  const spanSec = (aired.endMs - aired.startMs) / 1000;
  const edgeSec = Math.max(0, (now - aired.startMs) / 1000);
  return { spanSec, edgeSec, share: edgeSec / spanSec };
}

export function useReplayEdge(showing: Showing): ReplayEdge | null {
  const aired = showing.kind === 'rerun' ? showing.aired : undefined;
  const now = useNow(EDGE_TICK_MS, aired !== undefined);
  return useMemo(() => replayEdge(aired, now), [aired, now]);
}

type EdgedPlayer = Pick<ProjectorState, 'time' | 'jumpTo'>;

/** The player's bar spans the whole programme, and no seek goes past what was aired. */
export function useWithEdge<Player extends EdgedPlayer>(player: Player, edge: ReplayEdge | null): Player {
  const { time, jumpTo } = player;
  const edged = useMemo<EdgedPlayer>(() => {
    if (!edge) return { time, jumpTo };
    const { spanSec, edgeSec } = edge;
    return {
      time: mapPlayTime(time, (moment) => ({ ...moment, duration: spanSec, reachSec: edgeSec })),
      jumpTo: (sec) => jumpTo(Math.min(sec, edgeSec)),
    };
  }, [time, jumpTo, edge]);
  return { ...player, ...edged };
}

/** What the pill beside the title offers. */
export function useEdgeAction(showing: Showing, onShowing: ((showing: Showing) => void) | null): EdgeAction | null {
  const now = useNow(AIRING_TICK_MS, showing.kind === 'station' && Boolean(showing.airings?.length));
  const pill = onShowing && edgePill(showing, now);
  return useMemo(() => {
    if (!pill || !onShowing) return null;
    return {
      pill,
      run: () => {
        if (showing.kind === 'rerun' && showing.backTo) onShowing(showing.backTo);
        if (showing.kind !== 'station') return;
        // The programme may have changed since the last look.
        const airing = fromTopAiring(showing, hostNow());
        const rerun = airing && airingRerun(showing, airing);
        if (rerun) onShowing(rerun);
      },
    };
  }, [pill, showing, onShowing]);
}

/** A station as multiview takes it. */
export interface MultiviewStation {
  id: string;
  name: string;
}

export const multiviewStation = ({ stationId, title }: StationShowing): MultiviewStation => ({
  id: `${stationId}`,
  name: title,
});
