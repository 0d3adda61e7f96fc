import { useMemo, useSyncExternalStore } from 'react';
import { device } from '@/device';
import { isRecord, makeBell } from '@/foundation';
import { canonicalRoom } from './rooms';
import { buildSightCode } from './sight-codes';
import { DEFAULT_SIGHT_PREFS, reviveClips, reviveSights } from './sight-records';
import type { Sight, SightClip, SightInput, SightPrefs } from './sights.types';
import { snapshotIndex } from './snapshots';
import { reportVitals } from './vitals';

const SIGHTS_STORAGE_KEY = '@tarn/cameras';

/** What belongs to one member. */
interface MemberSights {
  cameras: readonly Sight[];
  recordings: readonly SightClip[];
  /** Changed here since the member's backend last heard of it. */
  unsent: boolean;
}

interface SightLedger extends MemberSights {
  loaded: boolean;
  /** The folded name of the member to whom the lists belong; null for lists of an earlier release. */
  owner: string | null;
  /** The lists of members who are not active, by folded name. */
  aside: Readonly<Record<string, MemberSights>>;
}

const NOTHING: MemberSights = { cameras: [], recordings: [], unsent: false };

let ledger: SightLedger = { ...NOTHING, loaded: false, owner: null, aside: {} };
let loading: Promise<void> | null = null;
let unread = false;
let count = 0;
const bell = makeBell();

function reviveLists(stored: Record<string, unknown>): MemberSights {
  return {
    cameras: reviveSights(stored.cameras),
    recordings: reviveClips(stored.recordings),
    unsent: stored.unsent === true,
  };
}

function reviveLedger(text: string): Omit<SightLedger, 'loaded'> | null {
  try {
    const stored: unknown = JSON.parse(text);
    if (!isRecord(stored)) return null;
    const aside = isRecord(stored.aside) ? stored.aside : {};
    return {
      ...reviveLists(stored),
      owner: typeof stored.owner === 'string' ? stored.owner : null,
      aside: Object.fromEntries(
        Object.entries(aside).flatMap(([name, lists]) => (isRecord(lists) ? [[name, reviveLists(lists)]] : [])),
      ),
    };
  } catch {
    return null;
  }
}

/** Addresses carry passwords, so the list lies among the secrets. An earlier release kept it in the open. */
async function readStored(): Promise<string | null> {
  const { secrets, store } = device();
  const text = await secrets.get(SIGHTS_STORAGE_KEY);
  if (text) return text;
  const open = await store.get(SIGHTS_STORAGE_KEY);
  if (!open) return null;
  await secrets.set(SIGHTS_STORAGE_KEY, open);
  await store.remove(SIGHTS_STORAGE_KEY);
  return open;
}

async function load(): Promise<void> {
  try {
    const text = await readStored();
    const stored = text ? reviveLedger(text) : null;
    if (stored) ledger = { ...ledger, ...stored };
  } catch {
    // Read once more before anything is written over it.
    unread = true;
  }
  ledger = { ...ledger, loaded: true };
  bell.ring();
}

/** Ends with the load and never fails. */
export function sightsReady(): Promise<void> {
  loading ??= load();
  return loading;
}

/** What could not be read at the start is taken in before the first write, beneath what was added since. */
async function readAgain(): Promise<void> {
  unread = false;
  const text = await readStored().catch(() => null);
  const stored = text ? reviveLedger(text) : null;
  if (!stored) return;
  const known = new Set(ledger.cameras.map(({ url }) => url));
  ledger = {
    ...ledger,
    cameras: [...stored.cameras.filter(({ url }) => !known.has(url)), ...ledger.cameras],
    recordings: ledger.recordings.length > 0 ? ledger.recordings : stored.recordings,
    aside: { ...stored.aside, ...ledger.aside },
  };
  bell.ring();
}

async function write(): Promise<void> {
  if (unread) await readAgain();
  try {
    await device().secrets.set(SIGHTS_STORAGE_KEY, JSON.stringify(ledger));
  } catch {
    // The next change writes the whole list again.
  }
}

function revise(patch: Partial<SightLedger>): void {
  ledger = { ...ledger, ...patch };
  void Promise.resolve().then(write);
  bell.ring();
}

/** A change made by the viewer, of which the member's backend doesn't know yet. */
function change(patch: Partial<Pick<SightLedger, 'cameras' | 'recordings'>>): void {
  revise({ ...patch, unsent: true });
}

function changeSight(id: string, step: (sight: Sight) => Sight): void {
  change({ cameras: ledger.cameras.map((sight) => (sight.id === id ? step(sight) : sight)) });
}

/** Pictures of cameras that nobody on this device has any more are thrown away. */
function retainSnapshots(): void {
  const lists = [ledger, ...Object.values(ledger.aside)];
  void snapshotIndex.retainCameras(lists.flatMap(({ cameras }) => cameras.map(({ id }) => id)));
}

/** The camera that has this address already, or a new one. */
export function createSight({ name, url, code, room: wanted }: SightInput): Sight {
  const known = ledger.cameras.find((sight) => sight.url === url);
  if (known) return known;
  count += 1;
  const addedAt = Date.now();
  const room = canonicalRoom(ledger.cameras, wanted);
  const sight: Sight = {
    id: `cam-${addedAt.toString(36)}-${count}`,
    name,
    url,
    code: code ?? buildSightCode(name, url),
    addedAt,
    settings: { ...DEFAULT_SIGHT_PREFS },
    ...(room !== null && { room }),
  };
  change({ cameras: [...ledger.cameras, sight] });
  return sight;
}

export function renameSight(id: string, name: string): void {
  changeSight(id, (sight) => ({ ...sight, name }));
}

/** A camera alone in its room may change how the room is written. */
export function setSightRoom(id: string, name: string | null): void {
  const others = ledger.cameras.filter((sight) => sight.id !== id);
  const room = canonicalRoom(others, name);
  changeSight(id, ({ room: _, ...sight }) => (room === null ? sight : { ...sight, room }));
}

export function updateSightPrefs(id: string, prefs: Partial<SightPrefs>): void {
  changeSight(id, (sight) => ({ ...sight, settings: { ...sight.settings, ...prefs } }));
}

/** Its recordings stay. */
export function discardSight(id: string): void {
  change({ cameras: ledger.cameras.filter((sight) => sight.id !== id) });
  reportVitals({ type: 'forget', id });
  void snapshotIndex.removeForCamera(id);
}

const discarded = new Set<(clip: SightClip) => void>();

function tellDiscarded(clips: readonly SightClip[]): void {
  for (const clip of clips) for (const listener of [...discarded]) listener(clip);
}

/** Tells of each recording that was discarded here, so that what hangs on it can go too. */
export function watchDiscardedClips(listener: (clip: SightClip) => void): () => void {
  discarded.add(listener);
  return () => discarded.delete(listener);
}

export function discardClip(id: string): void {
  const gone = ledger.recordings.filter((clip) => clip.id === id);
  change({ recordings: ledger.recordings.filter((clip) => clip.id !== id) });
  tellDiscarded(gone);
}

/** Takes the lists that the member's backend keeps. */
export function replaceSightLedger(cameras: unknown, recordings: unknown): void {
  revise({ cameras: reviveSights(cameras), recordings: reviveClips(recordings), unsent: false });
  retainSnapshots();
}

/** Nothing of the member to whom the lists belong stays on this device. */
export function clearSightLedger(): void {
  const { recordings } = ledger;
  revise({ ...NOTHING, owner: null });
  retainSnapshots();
  tellDiscarded(recordings);
}

/**
 * Another member's lists are put aside and this one's own are taken out. Lists without a name are those of an earlier
 * release: they belong to whoever comes first.
 */
export function claimSights(member: string): void {
  const { owner, aside, cameras, recordings, unsent } = ledger;
  if (owner === member) return;
  const { [member]: own, ...others } = aside;
  if (owner === null) {
    revise(own && cameras.length === 0 ? { ...own, owner: member, aside: others } : { owner: member });
    return;
  }
  revise({ ...(own ?? NOTHING), owner: member, aside: { ...others, [owner]: { cameras, recordings, unsent } } });
}

export const sightsUnsent = (): boolean => ledger.unsent;

/** `sent` is what the backend has answered for; a change made meanwhile still waits. */
export function markSightsSent(member: string, sent: Pick<MemberSights, 'cameras' | 'recordings'>): void {
  const active = ledger.owner === member;
  const lists = active ? ledger : ledger.aside[member];
  if (!lists?.unsent || lists.cameras !== sent.cameras || lists.recordings !== sent.recordings) return;
  revise(active ? { unsent: false } : { aside: { ...ledger.aside, [member]: { ...lists, unsent: false } } });
}

export function sightStill(): Pick<MemberSights, 'cameras' | 'recordings'> {
  const { cameras, recordings } = ledger;
  return { cameras, recordings };
}

export function admitToSights(listener: () => void): () => void {
  void sightsReady();
  return bell.listen(listener);
}

const useLedger = <Part>(read: (now: SightLedger) => Part): Part =>
  useSyncExternalStore(admitToSights, () => read(ledger));

export function useSights(): { cameras: readonly Sight[]; loaded: boolean } {
  const cameras = useLedger((now) => now.cameras);
  const loaded = useLedger((now) => now.loaded);
  return useMemo(() => ({ cameras, loaded }), [cameras, loaded]);
}

export function useSight(id: string | null | undefined): Sight | null {
  return useLedger(({ cameras }) => (id && cameras.find((sight) => sight.id === id)) || null);
}

export function useClips(): { recordings: readonly SightClip[]; loaded: boolean } {
  const recordings = useLedger((now) => now.recordings);
  const loaded = useLedger((now) => now.loaded);
  return useMemo(() => ({ recordings, loaded }), [recordings, loaded]);
}
