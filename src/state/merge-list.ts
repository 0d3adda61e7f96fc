import { isRecord } from '@/foundation';
import { roamSame } from './prefs/roam-fields';

interface Listed {
  id: string;
}

/** The member as it stands after both sides' changes; where both changed it, this device's press came last. */
function mergeValue(was: unknown, mine: unknown, theirs: unknown): unknown {
  if (roamSame(mine, was)) return theirs;
  if (!isRecord(mine) || !isRecord(theirs)) return mine;
  const before = isRecord(was) ? was : {};
  const names = new Set([...Object.keys(theirs), ...Object.keys(mine)]);
  const entries = [...names].map((name) => [name, mergeValue(before[name], mine[name], theirs[name])] as const);
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined));
}

/**
 * The service's list with this device's own changes since `confirmed`, the copy that the service last had from it or
 * gave it. What other devices added, changed or removed meanwhile stays. Without a confirmed copy nothing is removed:
 * an entry that only one side has may be new.
 */
export function mergeList<Item extends Listed>(
  confirmed: readonly Item[] | null,
  mine: readonly Item[],
  theirs: readonly Item[],
): Item[] {
  const before = new Map(confirmed?.map((item) => [item.id, item]));
  const here = new Map(mine.map((item) => [item.id, item]));
  const there = new Set(theirs.map(({ id }) => id));
  const kept = theirs.flatMap((item) => {
    const own = here.get(item.id);
    if (own) return [mergeValue(before.get(item.id), own, item) as Item];
    return before.has(item.id) ? [] : [item];
  });
  return [...kept, ...mine.filter(({ id }) => !there.has(id) && !before.has(id))];
}
