import type { RailKey } from '@/features/routes.types';

/** The mounted sections in drawing order, and those seen last, the active one first. */
export interface KeptSections {
  drawn: readonly RailKey[];
  lastSeen: readonly RailKey[];
}

type KeepTest = (key: RailKey) => boolean;

function restrict(kept: KeptSections, lastSeen: readonly RailKey[]): KeptSections {
  return { drawn: kept.drawn.filter((key) => lastSeen.includes(key)), lastSeen };
}

export function sectionsKept(fewPlayers: boolean): number {
  return fewPlayers ? 1 : 2;
}

export function keptStart(key: RailKey): KeptSections {
  return { drawn: [key], lastSeen: [key] };
}

export function showKept(kept: KeptSections, key: RailKey, keeps: KeepTest): KeptSections {
  const next = restrict(kept, [key, ...kept.lastSeen.filter((seen) => seen !== key && keeps(seen))]);
  return next.drawn.includes(key) ? next : { ...next, drawn: [...next.drawn, key] };
}

export function trimKept(kept: KeptSections, keeps: KeepTest, count: number): KeptSections {
  const [first, ...rest] = kept.lastSeen;
  if (first === undefined) return kept;
  const room = Math.max(0, keeps(first) ? count - 1 : count);
  const lastSeen = [first, ...rest.filter(keeps).slice(0, room)];
  return lastSeen.length === kept.lastSeen.length ? kept : restrict(kept, lastSeen);
}

export function keptFor(kept: KeptSections, active: RailKey, keeps: KeepTest, count: number): KeptSections {
  return kept.lastSeen[0] === active ? kept : trimKept(showKept(kept, active, keeps), keeps, count);
}

export function dropKept(kept: KeptSections, key: RailKey): KeptSections {
  return kept.lastSeen.includes(key)
    ? restrict(
        kept,
        kept.lastSeen.filter((seen) => seen !== key),
      )
    : kept;
}

export function resetKept(kept: KeptSections): KeptSections {
  const [active, ...rest] = kept.lastSeen;
  return active === undefined || rest.length === 0 ? kept : keptStart(active);
}

/** Whether a section was picked on the rail and focus is still there, from where the section must not take it. */
export function keptWaking(wasWaking: boolean, wasShown: boolean, shown: boolean, atRail: boolean): boolean {
  return shown && atRail && (wasWaking || !wasShown);
}

/** Whether focus is on the side rail, told to the kept sections. */
export class RailSpot {
  #at = false;
  readonly #watchers = new Set<() => void>();

  set(at: boolean): void {
    if (at === this.#at) return;
    this.#at = at;
    for (const watcher of [...this.#watchers]) watcher();
  }

  readonly atRail = (): boolean => this.#at;

  readonly subscribe = (watcher: () => void): (() => void) => {
    this.#watchers.add(watcher);
    return () => this.#watchers.delete(watcher);
  };
}
