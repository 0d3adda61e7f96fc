import type { DeviceFiles, Transfer, TransferNews, Transfers } from '@/device';

/** Files in memory, and transfers that a test brings to their end. */
export function memoryVault(kept = new Map<string, string>()) {
  const started: (Transfer & { stopped?: boolean })[] = [];
  let tell: (news: TransferNews) => void = () => {};
  const files: DeviceFiles = {
    root: 'file:///vault/',
    freeBytes: async () => null,
    writeText: async (path, text) => void kept.set(path, text),
    exists: async (path) => kept.has(path),
    list: async (path) => [
      ...new Set(
        [...kept.keys()]
          .filter((each) => each.startsWith(path))
          .map((each) => each.slice(path.length).split('/')[0] ?? ''),
      ),
    ],
    remove: async (path) => {
      for (const each of [...kept.keys()]) if (each.startsWith(path)) kept.delete(each);
    },
  };
  const transfers: Transfers = {
    start: (transfer) => void started.push(transfer),
    stop: async (id) => {
      for (const transfer of started) if (transfer.id === id) transfer.stopped = true;
    },
    running: async () => [],
    watch: (listener) => {
      tell = listener;
      return () => {};
    },
    turn: async () => {},
    tellPages: () => {},
    hearPages: () => {},
  };
  const latest = () => started.at(-1) as Transfer;
  return {
    files,
    transfers,
    kept,
    started,
    latest,
    tell: (news: TransferNews) => tell(news),
    /** All files of the newest transfer are there. */
    bring: () => {
      const { id, files: wanted } = latest();
      for (const { url, path } of wanted) kept.set(path, url);
      tell({ id, kind: 'progress', bytes: 600, files: wanted.length, total: 600 });
      tell({ id, kind: 'finished' });
    },
  };
}
