import type { Transfer, TransferNews, Transfers } from '@/device';
import type { TransferOrder, TransferReport } from './transfer-worker.types';

/** Copies files beside the page, whose own thread never sees their bytes. A copy ends with the page. */
export function deviceTransfers(): Transfers {
  const listeners = new Set<(news: TransferNews) => void>();
  const stopping = new Map<string, () => void>();
  let worker: Worker | null = null;
  /** Those that wait for a line: without one the worker itself doesn't come. */
  let waiting: Transfer[] = [];

  const hear = ({ data }: MessageEvent<TransferReport>) => {
    if (data.kind === 'stopped') {
      stopping.get(data.id)?.();
      stopping.delete(data.id);
    } else for (const listener of [...listeners]) listener(data);
  };
  const order = (what: TransferOrder) => worker?.postMessage(what);
  const employ = () => {
    worker = new Worker(new URL('./transfer-worker.ts', import.meta.url), { type: 'module' });
    worker.addEventListener('message', hear);
    // Asks the browser to spare these files when it runs short of space.
    void navigator.storage.persist?.();
  };
  const begin = () => {
    if (waiting.length === 0) return;
    if (!worker) employ();
    for (const transfer of waiting) order({ start: transfer });
    waiting = [];
  };
  window.addEventListener('online', () => {
    order({ line: true });
    begin();
  });
  window.addEventListener('offline', () => order({ line: false }));

  return {
    start: (transfer) => {
      waiting.push(transfer);
      if (navigator.onLine) begin();
    },
    stop: async (id) => {
      waiting = waiting.filter((transfer) => transfer.id !== id);
      if (!worker) return;
      await new Promise<void>((resolve) => {
        stopping.set(id, resolve);
        order({ stop: id });
      });
    },
    running: async () => [],
    watch: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
