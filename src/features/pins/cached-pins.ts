import { isRecord } from '@/foundation';
import type { QueryClient, QueryKey } from '@/state';
import type { PinTarget } from './pin-board';

/** Lists whose records don't name their kind, by the beginning of their scope. */
const OWN_LISTS: Partial<Record<PinTarget['kind'], string>> = { station: 'stations-', fixture: 'fixtures-' };

/** Lists name the viewer in their parameters, single records at the end of their key. */
function belongsTo(key: QueryKey, viewer: number | null): boolean {
  return key.some(
    (part) => part === viewer || (isRecord(part) && 'viewer' in part && (part.viewer ?? null) === viewer),
  );
}

/** The value with the pin written into each record of the title. Lists without it stay the same objects. */
function withPin(value: unknown, { kind, id, pinned }: PinTarget, unnamed: boolean): unknown {
  const inner = (one: unknown) => withPin(one, { kind, id, pinned }, unnamed);
  if (Array.isArray(value)) {
    const next = value.map(inner);
    return next.some((one, place) => one !== value[place]) ? next : value;
  }
  if (!isRecord(value)) return value;
  if (typeof value.pinned === 'boolean') {
    const named = value.kind === kind || (unnamed && value.kind === undefined);
    return named && String(value.id) === id && value.pinned !== pinned ? { ...value, pinned } : value;
  }
  const changed = Object.entries(value).flatMap(([name, one]) => {
    const next = Array.isArray(one) ? inner(one) : one;
    return next === one ? [] : [[name, next]];
  });
  return changed.length > 0 ? { ...value, ...Object.fromEntries(changed) } : value;
}

/**
 * Writes a pin that the service has confirmed into this viewer's cached lists. Most of them are fetched again much
 * later, and the board forgets the viewer's own change as soon as one record has caught up with it.
 */
export function settleCachedPin(client: QueryClient, viewer: number | null, target: PinTarget): void {
  for (const query of client.getQueryCache().getAll()) {
    const { data, dataUpdatedAt: updatedAt, isInvalidated } = query.state;
    if (data === undefined || !belongsTo(query.queryKey, viewer)) continue;
    const scope = OWN_LISTS[target.kind];
    const unnamed = scope !== undefined && String(query.queryKey[0]).startsWith(scope);
    const next = withPin(data, target, unnamed);
    if (next === data) continue;
    client.setQueryData(query.queryKey, next, { updatedAt });
    // Writing the data has cleared the mark that this list is due to be fetched again.
    if (isInvalidated) query.invalidate();
  }
}
