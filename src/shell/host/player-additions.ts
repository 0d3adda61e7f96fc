import type { Chapter } from '@/features/reels/records.types';
import type { Showing } from '@/player/engine/showing.types';
import type { ProjectorPageProps } from '@/player/screens/projector-page';
import { type PlayerWays, usePlayerWays } from '../player-ways';
import { drawStationDial } from './dial-slot';
import { LoungeSnagSlot } from './snag-slot';

type PlayerAdditions = PlayerWays & Pick<ProjectorPageProps, 'dial' | 'SnagPanel'>;

const subtitleOf = (chapter: Chapter) => chapter.title || null;

/** What the features add to the player on a television. */
export function usePlayerAdditions(showing: Showing): PlayerAdditions {
  return { ...usePlayerWays(showing, subtitleOf), dial: drawStationDial, SnagPanel: LoungeSnagSlot };
}
