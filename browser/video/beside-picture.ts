import Hls, { type LevelDetails } from 'hls.js';

const { audioStreamController: Sounds, subtitleStreamController: Subtitles } = Hls.DefaultConfig;

/**
 * Of a playlist without any piece that was loaded, as after standby or a slow while, only the picture tells the place. By
 * itself the library would add that to the place at which it expected the playlist, and look there in vain from then on.
 */
function forgetPlace({
  alignedSliding,
  skippedSegments,
  fragments,
  fragmentHint,
  fragmentStart,
}: LevelDetails): number {
  if (alignedSliding || skippedSegments) return fragmentStart;
  for (const piece of fragments) piece.addStart(-fragmentStart);
  fragmentHint?.addStart(-fragmentStart);
  return 0;
}

export const SoundBesidePicture =
  Sounds &&
  class extends Sounds {
    protected override alignPlaylists = forgetPlace;
  };

export const SubtitlesBesidePicture =
  Subtitles &&
  class extends Subtitles {
    protected override alignPlaylists = forgetPlace;
  };
