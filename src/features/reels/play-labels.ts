import type { SagaCard } from '@/features/hub/list-records';
import { cleanLabel, faultCopy, platformNames } from '@/foundation';
import { LABEL, POSTER_BADGE, TALLY_COPY } from './copy';
import type { ReelPlayTarget, SagaPlayTarget } from './play-targets';
import type { Chapter, DetailFacts } from './records.types';
import type { WatchTally } from './saga-marks';
import type { TimeLeft } from './watch-marks';

export type Translate = (key: string, values?: Record<string, string | number>) => string;
export type ShelfFace = 'unplugged' | 'loading' | 'rails' | 'error' | 'empty';

/** Up to this many digits a number counts seconds, with more of them milliseconds. */
const SECONDS_DIGITS = 11;

export function reelPlayLabel(target: ReelPlayTarget, translate: Translate): string {
  if (target.kind === 'resume') return translate(LABEL.resume);
  return translate(target.kind === 'play-again' ? LABEL.playAgain : LABEL.play);
}

export function chapterPlayLabel(target: SagaPlayTarget, translate: Translate): string {
  const values = { arc: target.arc, chapter: target.chapter };
  if (target.kind === 'resume') return translate(LABEL.resumeChapter, values);
  if (target.kind === 'play-chapter') return translate(LABEL.playChapter, values);
  return translate(target.kind === 'play-again' ? LABEL.playAgain : LABEL.play);
}

export function numberedChapterTitle({ number, title }: Pick<Chapter, 'number' | 'title'>, translate: Translate) {
  return `${number}. ${title || translate(LABEL.chapterFallback, { number })}`;
}

export function timeLeftLabel(left: TimeLeft | null, translate: Translate): string | null {
  if (!left) return null;
  return translate(left.hours > 0 ? LABEL.hoursLeft : LABEL.minutesLeft, { hours: left.hours, minutes: left.minutes });
}

export function shelfTitleKey(kind: string): string {
  return kind === 'reel' ? LABEL.reels : LABEL.sagas;
}

export function watchedTally({ watched, total, arc }: WatchTally, translate: Translate): string | null {
  if (watched <= 0 || !total) return null;
  return arc === null
    ? translate(TALLY_COPY.watchedCount, { watched, total })
    : translate(TALLY_COPY.watchedInArc, { watched, total, arc });
}

export function backdropArt(facts: DetailFacts): string | null {
  return facts.fanartUrl ?? facts.bannerUrl ?? facts.posterUrl;
}

/** A release date as the service writes it: a date text, or a number of seconds or milliseconds. */
export function releaseDateOf(text: string | null | undefined): Date | null {
  const words = cleanLabel(text);
  if (!words) return null;
  let ms = Date.parse(words);
  if (/^\d+$/.test(words)) {
    const value = Number(words);
    if (value === 0) return null;
    ms = words.length <= SECONDS_DIGITS ? value * 1000 : value;
  }
  const date = new Date(ms);
  return Number.isNaN(date.getTime()) ? null : date;
}

/** Names languages in the interface language; a code without a name stands for itself. */
export function languageNamer(locale: string): (code: string) => string {
  const nameOf = platformNames(locale);
  return (code) => {
    const plain = code.trim();
    return nameOf(plain.toLowerCase()) ?? plain;
  };
}

export function languageList(codes: readonly string[], name: (code: string) => string): string | null {
  const names = codes
    .map((code) => code.trim())
    .filter(Boolean)
    .map(name)
    .filter(Boolean);
  return names.length > 0 ? [...new Set(names)].join(', ') : null;
}

export function sagaBadgeKey(card: { kind: string; tally?: SagaCard['tally'] }): string | null {
  if (card.kind !== 'saga') return null;
  if (card.tally?.status === 'watched') return POSTER_BADGE.watched;
  return card.tally?.status === 'partial' ? POSTER_BADGE.fresh : null;
}

/** Rows that are there win over a failure. */
export function shelfFace(state: {
  unplugged: boolean;
  pending: boolean;
  failed: boolean;
  rowCount: number;
}): ShelfFace {
  if (state.unplugged) return 'unplugged';
  if (state.pending) return 'loading';
  if (state.rowCount > 0) return 'rails';
  return state.failed ? 'error' : 'empty';
}

export function shelfPinTarget<T extends { kind: string; id: string; pinned: boolean }>({ kind, id, pinned }: T) {
  return { kind, id, pinned } as Pick<T, 'kind' | 'id' | 'pinned'>;
}

export function faultDetail(fault: unknown): string | null {
  return fault ? faultCopy(fault) : null;
}
