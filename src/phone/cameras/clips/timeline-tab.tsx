import type { SightClip } from '@/cameras/sights.types';
import { twoDigits, useTexts } from '@/foundation';
import { Page } from '@/kit';
import { TabMasthead } from '../tab-masthead';
import { ClipTimeline, useShownClips } from './clip-timeline';
import { CLIPS_COPY } from './copy';

interface TimelineTabProps {
  onPlay: (recording: SightClip) => void;
}

/** What the cameras recorded. */
export default function TimelineTab({ onPlay }: TimelineTabProps) {
  const t = useTexts();
  const clips = useShownClips();
  return (
    <Page>
      <TabMasthead title={t(CLIPS_COPY.tab)} meta={clips.length > 0 ? twoDigits(clips.length) : undefined} />
      <ClipTimeline clips={clips} onPlay={onPlay} />
    </Page>
  );
}
