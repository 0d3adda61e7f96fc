import { useMemo, useRef } from 'react';
import {
  type SnagBase,
  type SnagContext,
  type SnagPlayback,
  type SnagScope,
  type SnagSide,
  type SnagSubject,
  type SnagTrack,
  useAutoSnag,
} from '@/features/diagnostics/snags';
import { deviceClass, i18n, languageNamer, useTexts } from '@/foundation';
import type { PlayEngine, PlayMoment } from '../engine/playback.types';
import type { ProjectorState } from '../engine/projector.types';
import { isLive, showingKey } from '../engine/showing';
import type { Showing } from '../engine/showing.types';
import { captionDelayMs } from '../engine/tracks/captions';
import type { PickMenu } from '../engine/tracks/picks.types';
import { voiceLabel } from '../engine/tracks/voices';

type Namer = (code: string) => string;

function subjectOf(showing: Showing): Omit<SnagSubject, 'name'> {
  switch (showing.kind) {
    case 'reel':
      return { kind: 'movie', id: showing.reelId };
    case 'chapter':
      return { kind: 'tvshow', id: showing.sagaId, arc: showing.arc, chapter: showing.chapter };
    case 'station':
      return { kind: 'livetv', id: `${showing.stationId}` };
    case 'rerun':
      return { kind: 'movie', id: `${showing.rerunId}` };
    case 'trailer':
      return { kind: 'movie', id: `${showing.trailerId}` };
    case 'stash':
      return { kind: 'movie', id: showing.stashId };
    case 'fixture':
    case 'liveFixture':
      return { kind: showing.kind, id: `${showing.fixtureId}` };
  }
}

export const snagSubject = (showing: Showing): SnagSubject => ({
  ...subjectOf(showing),
  name: showing.title.trim() || null,
});

export function snagSide({ kind }: Showing): SnagSide {
  if (kind === 'station') return 'live';
  return kind === 'fixture' || kind === 'liveFixture' ? 'sport' : 'vod';
}

export function snagTracks(
  { voices, scripts }: Pick<PickMenu, 'voices' | 'scripts'>,
  nameOf: Namer,
  numbered: (n: number) => string,
): SnagTrack[] {
  const track = (
    kind: SnagTrack['kind'],
    { index, language }: { index: number; language: string | null },
    label: string,
  ) => ({ id: `${index}`, kind, language, label, source: 'manifest' }) as const;
  return [
    ...voices.map((voice, place) => track('audio', voice, voiceLabel(voice, place, nameOf, numbered))),
    ...scripts.map((script, place) => {
      const name = script.language ? nameOf(script.language) : script.title;
      return track('text', script, name || numbered(place + 1));
    }),
  ];
}

export function snagPlayback(
  { position, duration }: Pick<PlayMoment, 'position' | 'duration'>,
  live: boolean,
  { voice, script }: Pick<PickMenu, 'voice' | 'script'>,
  tracks: SnagTrack[],
): SnagPlayback {
  return {
    positionSec: Number.isFinite(position) && position >= 0 ? position : null,
    durationSec: !live && Number.isFinite(duration) && duration > 0 ? duration : null,
    activeAudioId: voice === null ? null : `${voice}`,
    activeTextId: script === 'off' ? null : `${script}`,
    tracks,
  };
}

export function snagBase(
  about: Pick<SnagBase, 'subject' | 'playback'>,
  side: SnagSide,
  engine: PlayEngine | null,
  /** Null for a stall. */
  fault: string | null,
): SnagBase {
  if (fault === null) return { ...about, error: null, failure: null };
  const message = fault.trim() || null;
  return { ...about, error: message, failure: { reason: side, engine: engine ?? 'none', code: null, message } };
}

type SnagPlayer = Pick<
  ProjectorState,
  'phase' | 'framed' | 'playing' | 'buffering' | 'engine' | 'time' | 'picks' | 'screening'
>;

export interface ProjectorSnag {
  scope: SnagScope;
  side: SnagSide;
  /** What is true at the moment of the call. */
  context: () => SnagContext;
  playbackClass: () => string;
  auto: ReturnType<typeof useAutoSnag>;
}

/** What problem reports need to know of a playback. Nothing is filed by itself while it plays elsewhere or offline. */
export function useProjectorSnag(showing: Showing, player: SnagPlayer, elsewhere = false): ProjectorSnag {
  const t = useTexts();
  const { phase, framed, playing, buffering, picks, screening } = player;
  const { voices, scripts } = picks.menu;
  const tracks = useMemo(
    () => snagTracks({ voices, scripts }, languageNamer(i18n.language), (n) => t('qf5edvya', { n })),
    [voices, scripts, t],
  );
  const live = isLive(showing);
  const side = snagSide(showing);
  const scope = useMemo(() => ({ live, episodic: showing.kind === 'chapter', tracks }), [live, showing.kind, tracks]);

  const latest = useRef({ showing, player, scope });
  latest.current = { showing, player, scope };
  const read = useMemo(() => {
    const about = () => {
      const { showing, player, scope } = latest.current;
      return {
        subject: snagSubject(showing),
        playback: snagPlayback(player.time.now(), scope.live, player.picks.menu, scope.tracks),
      };
    };
    return {
      context: (): SnagContext => ({
        ...about(),
        captionOffsetMs: captionDelayMs(latest.current.player.picks.captionDelay),
      }),
      base: (kind: 'fault' | 'stall'): SnagBase => {
        const { showing, player } = latest.current;
        const note = player.phase.kind === 'fault' ? player.phase.fault.note : '';
        return snagBase(about(), snagSide(showing), player.engine, kind === 'fault' ? note : null);
      },
    };
  }, []);
  const auto = useAutoSnag({
    showingKey: showingKey(showing),
    side,
    faulted: !elsewhere && phase.kind === 'fault',
    stalled: !elsewhere && framed && playing && buffering,
    lastSeekAt: screening.lastSeekAt,
    base: read.base,
    playbackClass: deviceClass,
  });
  return { scope, side, context: read.context, playbackClass: deviceClass, auto };
}
