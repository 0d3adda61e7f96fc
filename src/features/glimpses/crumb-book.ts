import { useEffect, useMemo, useRef } from 'react';
import { type DeviceSpecs, isRecord } from '@/foundation';
import { CLIP_FETCH_LOG_MAX, crumbFetchLog, FETCH_LOG_SETTLE_MS } from '@/player/engine/reports/fetch-log';
import { linkTail } from '@/player/engine/reports/link-tail';
import { crumbStart } from '@/player/engine/reports/play-crumbs';
import { loadTag } from '@/player/engine/signal/engine-events';

const ERROR_LENGTH = 60;

type DumpWhy = 'first picture' | 'shown warm' | 'error';

interface CrumbSink {
  write: (message: string, data: Record<string, unknown>) => void;
  /** Milliseconds since the epoch. */
  now: () => number;
  /** Copies what the engine fetched for a load; `settle` waits for the fetches that follow the first picture. */
  dump: (tag: number | null, why: DumpWhy, settle: boolean) => void;
}

export function glimpseErrorName(event: unknown): string | undefined {
  const error = isRecord(event) && isRecord(event.error) ? event.error : {};
  const parts = [error.code, error.domain].filter((part) => typeof part === 'string' || typeof part === 'number');
  return parts.join(' ').slice(0, ERROR_LENGTH) || undefined;
}

export function rollOpenNote({ brand, model, deviceClass }: DeviceSpecs, warmAhead: number) {
  return { brand, model, class: deviceClass, warmAhead };
}

/** Writes down how long one trailer took, from its load to its first picture. */
export function glimpseCrumbBook(id: string, { write, now, dump }: CrumbSink) {
  let shown = false;
  let shownAt = 0;
  let loadedAt: number | null = null;
  let painted = false;
  let dumped = false;
  let tag: number | null = null;

  const loadTookMs = () => (loadedAt === null ? undefined : now() - loadedAt);
  const dumpOnce = (why: DumpWhy, settle: boolean) => {
    if (dumped) return;
    dumped = true;
    dump(tag, why, settle);
  };
  return {
    shown: (next: boolean) => {
      if (next === shown) return;
      shown = next;
      if (shown) shownAt = now();
      write(shown ? 'glimpse shown' : 'glimpse hidden', { id, painted });
      if (shown && painted) dumpOnce('shown warm', false);
    },
    loadStart: (nextTag: number | null, tail: string | null) => {
      tag = nextTag;
      loadedAt = now();
      painted = false;
      dumped = false;
      write('glimpse load start', { id, warm: !shown, tail: tail ?? undefined });
    },
    ready: () => write('glimpse ready', { id, warm: !shown, loadTookMs: loadTookMs() }),
    painted: () => {
      if (painted) return;
      painted = true;
      const shownMs = shown ? now() - shownAt : undefined;
      write('glimpse first frame', { id, warm: !shown, loadTookMs: loadTookMs(), shownMs });
      if (shown) dumpOnce('first picture', true);
    },
    failed: (event: unknown) => {
      write('glimpse failed', { id, warm: !shown, error: glimpseErrorName(event) });
      dumpOnce('error', false);
    },
  };
}

export function useGlimpseCrumbs(key: string, url: string | null, shown: boolean) {
  const newestUrl = useRef(url);
  newestUrl.current = url;
  const pending = useRef<{ timer: ReturnType<typeof setTimeout>; run: () => void } | null>(null);

  const book = useMemo(() => {
    const dump: CrumbSink['dump'] = (tag, why, settle) => {
      const closeAt = Date.now();
      const request = { why, max: CLIP_FETCH_LOG_MAX, closeAt, sourceUri: newestUrl.current };
      if (!settle) {
        void crumbFetchLog(tag, request);
        return;
      }
      const run = () => {
        pending.current = null;
        void crumbFetchLog(tag, { ...request, pictureAt: closeAt });
      };
      pending.current = { timer: setTimeout(run, FETCH_LOG_SETTLE_MS), run };
    };
    return glimpseCrumbBook(key, { write: crumbStart, now: Date.now, dump });
  }, [key]);
  useEffect(() => book.shown(shown), [book, shown]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a log that still waits is written when the book changes
  useEffect(
    () => () => {
      if (!pending.current) return;
      clearTimeout(pending.current.timer);
      pending.current.run();
    },
    [book],
  );

  return useMemo(
    () => ({
      onLoadStart: (event: { target?: number }) => book.loadStart(loadTag(event) ?? null, linkTail(newestUrl.current)),
      onReady: book.ready,
      onPainted: book.painted,
      onFailed: book.failed,
    }),
    [book],
  );
}
