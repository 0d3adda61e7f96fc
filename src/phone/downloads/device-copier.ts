import { device, type TransferNews } from '@/device';
import { hashHex, isRecord, probeReach } from '@/foundation';
import { isWebAddress, signalHeaders } from '@/player/engine/signal/signal-headers';
import { SerialStashCoordinator } from './coordinator';
import { type CopyPlan, planCopy, type ReadText } from './copy-plan';
import {
  classifyStashError,
  httpStashFailure,
  nativeStashFailure,
  ownStashFailure,
  StashFailure,
  stashFaultOf,
} from './faults';
import { untilLine } from './line';
import type { StashFault, StashItem, StashRequest } from './stash.types';

/** Links carry keys, and those of cameras passwords: the list lies among the secrets. */
const STORAGE_KEY = 'vz.offline.items';
const MEGABYTE = 1024 ** 2;
const PLAYLIST_MS = 15_000;
/** Faults for which the line may be to blame. */
const LINE_FAULTS = new Set<StashFault['code']>(['network', 'timeout', 'interrupted', 'tls']);

/** One start of one copy. */
interface Run {
  item: StashItem;
  folder: string;
  stop: AbortController;
  planning: Promise<void>;
  plan: CopyPlan | null;
  transfer: string;
  /** It never falls, although the size of what is still to come is a guess. */
  share: number;
}

const isItem = (value: unknown): value is StashItem =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  typeof value.status === 'string' &&
  Number.isFinite(value.createdAt);

function readItems(text: string | null): StashItem[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(stored) ? stored.filter(isItem) : [];
  } catch {
    // What can't be read counts as nothing stored.
    return [];
  }
}

/** The one queue of the application, with the device's transfers below it. It plans; the device moves the bytes. */
export class DeviceCopier extends SerialStashCoordinator {
  override readonly canCopy = device().files !== null && device().transfers !== null;
  #run: Run | null = null;
  #starts = 0;
  /** Copies that were told to stop and may still write, by folder. */
  readonly #winding = new Map<string, Promise<unknown>>();
  readonly #restored: Promise<void>;

  constructor() {
    super();
    device().transfers?.watch((news) => this.#hear(news));
    this.#restored = this.#restore();
  }

  override whenReady = (): Promise<void> => this.#restored;

  override lowBattery = (): Promise<boolean> => device().lowBattery();

  override freeVaultMb = async (): Promise<number | null> => {
    const free = await device().files?.freeBytes();
    return free == null ? null : free / MEGABYTE;
  };

  /** What is asked for before the stored list is back would get lost in it. */
  override async enqueue(request: StashRequest): Promise<StashItem> {
    await this.#restored;
    return super.enqueue(request);
  }

  protected override validate({ sourceUrl }: StashRequest): string | null {
    return this.canCopy && isWebAddress(sourceUrl) ? null : 'This address can’t be copied here';
  }

  protected override onRetain(items: readonly StashItem[]): void {
    // The next change writes the whole list again.
    device()
      .secrets.set(STORAGE_KEY, JSON.stringify(items))
      .catch(() => {});
  }

  protected override async onCancel(item: StashItem): Promise<void> {
    await this.#clear(this.#folder(item));
  }

  protected override async onDiscard(item: StashItem): Promise<void> {
    await this.#clear(this.#folder(item));
  }

  protected override beginCopy(item: StashItem): void {
    this.#starts += 1;
    const folder = this.#folder(item);
    const transfer = `${folder}#${this.clock()}-${this.#starts}`;
    const run: Run = {
      item,
      folder,
      transfer,
      stop: new AbortController(),
      planning: Promise.resolve(),
      plan: null,
      share: 0,
    };
    this.#run = run;
    run.planning = this.#begin(run).catch((error: unknown) => this.#fail(run, stashFaultOf(error)));
  }

  protected override stopCopy(id: string): void {
    const run = this.#run;
    if (run?.item.id !== id) return;
    this.#run = null;
    run.stop.abort();
    const over = run.planning.then(() => device().transfers?.stop(run.transfer)).catch(() => {});
    this.#winding.set(run.folder, over);
    void over.then(() => this.#winding.get(run.folder) === over && this.#winding.delete(run.folder));
  }

  /** It belongs to one wish to download, so that none can delete or mix up what another one writes. */
  #folder({ id, createdAt }: StashItem): string {
    return `${device().files?.root}stashes/${hashHex(`${id}|${createdAt}`).slice(0, 24)}/`;
  }

  async #clear(folder: string): Promise<void> {
    await this.#winding.get(folder);
    await device().files?.remove(folder);
  }

  async #begin(run: Run): Promise<void> {
    const { item, folder, stop } = run;
    const { files } = device();
    await this.#winding.get(folder);
    const plan = await planCopy(item, folder, this.tuning, (url) => this.#read(url, run));
    const mark = `${folder}${plan.digest}.plan`;
    if (stop.signal.aborted || !files) return;
    // What a former link has brought counts as long as this one leads to the same files.
    if (!(await files.exists(mark))) {
      await files.remove(folder);
      await files.writeText(mark, item.title || item.id);
    }
    for (const { path, text } of plan.texts) {
      if (stop.signal.aborted) return;
      await files.writeText(path, text);
    }
    run.plan = plan;
    this.#transfer(run);
  }

  #transfer({ item, plan, stop, transfer }: Run): void {
    if (!plan || stop.signal.aborted) return;
    device().transfers?.start({ id: transfer, title: item.title, headers: this.#headers(item), files: plan.files });
  }

  #headers({ sourceUrl }: StashItem): Record<string, string> {
    return signalHeaders(sourceUrl, this.tuning.headers) ?? {};
  }

  /** A playlist or a piece of captions; without a line it waits. */
  async #read(url: string, { item, stop }: Run): Promise<ReadText> {
    for (;;) {
      const limit = new AbortController();
      const cut = () => limit.abort();
      const timer = setTimeout(cut, PLAYLIST_MS);
      stop.signal.addEventListener('abort', cut);
      try {
        const reply = await device().send({ method: 'GET', url, headers: this.#headers(item), signal: limit.signal });
        if (!reply.ok) throw new StashFailure(httpStashFailure(reply.status));
        return { text: await reply.text(), url: reply.url || url };
      } catch (error) {
        if (error instanceof StashFailure || stop.signal.aborted) throw error;
        if (await probeReach()) {
          const why = (error as Error).name === 'AbortError' ? 'Timed out' : 'Failed to connect';
          throw new StashFailure(nativeStashFailure(why, String(error)));
        }
        await untilLine(stop.signal);
      } finally {
        clearTimeout(timer);
        stop.signal.removeEventListener('abort', cut);
      }
    }
  }

  #hear(news: TransferNews): void {
    const run = this.#run;
    if (!run?.plan || run.transfer !== news.id) return;
    if (news.kind === 'progress') this.#progress(run, run.plan, news);
    else if (news.kind === 'finished') void this.#finish(run, run.plan);
    else this.#fail(run, news.status ? httpStashFailure(news.status) : classifyStashError(news.text));
  }

  /** The size of a stream's pieces is known when they are here: until then those that are speak for the rest. */
  #progress(run: Run, plan: CopyPlan, news: Extract<TransferNews, { kind: 'progress' }>): void {
    const { id, seq } = run.item;
    const { bytes, files, total } = news;
    run.share = Math.max(run.share, total ? bytes / total : files / plan.files.length);
    this.reportProgress(id, bytes, run.share > 0 ? Math.round(bytes / run.share) : null, seq);
  }

  async #finish(run: Run, { localPath, captions, posterPath }: CopyPlan): Promise<void> {
    const { id } = run.item;
    const hasPoster = posterPath !== null && (await device().files?.exists(posterPath));
    if (this.#run !== run) return;
    this.#run = null;
    if (hasPoster) this.patch(id, { posterPath });
    this.notifyCompleted(
      id,
      localPath,
      captions.map(({ name, language }) => ({ name, ...(language && { language }) })),
    );
  }

  /** A line that is down is no fault of the download: it goes on where it was when the line is back. */
  async #fail(run: Run, fault: StashFault): Promise<void> {
    if (run.stop.signal.aborted) return;
    if (LINE_FAULTS.has(fault.code) && run.plan && !(await probeReach())) {
      await untilLine(run.stop.signal);
      this.#starts += 1;
      run.transfer = `${run.folder}#${this.clock()}-${this.#starts}`;
      this.#transfer(run);
      return;
    }
    if (this.#run !== run) return;
    this.#run = null;
    this.notifyFailed(run.item.id, fault, true, run.item.seq);
  }

  async #restore(): Promise<void> {
    const { files, secrets, transfers } = device();
    // What the system still copies is taken up again by the queue, which finds the files that are whole.
    const outlived = (await transfers?.running().catch(() => [])) ?? [];
    await Promise.all(outlived.map((id) => transfers?.stop(id)));
    const items = readItems(await secrets.get(STORAGE_KEY).catch(() => null));
    this.hydrate(
      await Promise.all(
        items.map(async (item): Promise<StashItem> => {
          if (item.status === 'downloading') return { ...item, status: 'queued' };
          if (item.status !== 'completed' || (await files?.exists(item.localPath ?? ''))) return item;
          const { code, message, detail } = ownStashFailure('lost');
          return {
            ...item,
            status: 'failed',
            localPath: null,
            progress: 0,
            error: message,
            errorCode: code,
            errorDetail: detail,
          };
        }),
      ),
    );
  }
}
