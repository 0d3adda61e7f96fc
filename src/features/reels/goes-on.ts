import type { ChapterShowing, ReelShowing } from '@/player/engine/showing.types';
import { adjacentChapter } from './chapter-neighbours';
import { reelResume, reelWatched, sagaPlayTarget } from './play-targets';
import type { TitleRecord } from './records.types';
import { chapterResumeSeconds, findChapter, isChapterDone } from './saga-marks';
import { RESUME_MIN_SECONDS } from './watch-marks';

/**
 * Whether a showing goes on from where the viewer is. That is the place of a film, the chapter that its page offers or
 * that follows a recent one, and any beginning of a new title. All else may have been opened by mistake.
 */
export function goesOn(title: TitleRecord | null | undefined, showing: ReelShowing | ChapterShowing): boolean {
  if (!title) return false;
  // Services may round a place. No place lies as near to the beginning as this.
  const startsAt = (place = 0) => Math.abs((showing.startAt ?? 0) - place) <= RESUME_MIN_SECONDS;
  if (title.kind === 'reel') return !reelWatched(title) && startsAt(reelResume(title)?.seconds);
  if (showing.kind === 'reel' || title.watchState === null) return true;
  const { arc, chapter } = showing;
  if (!startsAt(chapterResumeSeconds(title, arc, chapter) ?? 0)) return false;
  const offered = sagaPlayTarget(title);
  if (offered?.arc === arc && offered.chapter === chapter) return offered.kind !== 'play-again';
  const last = title.recent && findChapter(title, title.recent.arc, title.recent.chapter);
  const next = last && isChapterDone(title, last) ? adjacentChapter(title, last.arc, last.number, 1) : last;
  return next?.arc === arc && next.number === chapter;
}
