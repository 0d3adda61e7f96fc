import type { SightClip } from '@/cameras/sights.types';
import { useTexts } from '@/foundation';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { PHONE_SIGHT_COPY } from '../copy';
import { PageBar } from '../page-bar';
import { ClipTimeline, useShownClips } from './clip-timeline';

interface SightClipsProps {
  sightId: string;
  onPlay: (recording: SightClip) => void;
  onClose: () => void;
}

/** What one camera recorded. */
export default function SightClips({ sightId, onPlay, onClose }: SightClipsProps) {
  const t = useTexts();
  return (
    <LayerFrame>
      <PageBar title={t(PHONE_SIGHT_COPY.clips)} onReturn={onClose} />
      <ClipTimeline clips={useShownClips(sightId)} cameraId={sightId} onPlay={onPlay} />
    </LayerFrame>
  );
}
