/**
 * The keys of cached queries. A shorter key addresses every query whose key begins with it. The scope names the feature
 * and the kind of record ("hub-recents"); what the reply depends on, such as the viewer, stands in the parameters.
 */
export const qk = {
  all: (scope: string) => [scope] as const,
  list: <Params extends object | null = null>(scope: string, params: Params = null as Params) =>
    [scope, 'list', params] as const,
  detail: (scope: string, id: string | number) => [scope, 'detail', String(id)] as const,
  range: <A, B, C>(scope: string, a: A, b: B, c: C) => [scope, 'range', a, b, c] as const,
  search: <Q>(scope: string, q: Q) => [scope, 'search', q] as const,
};

/** A query of a single record. */
export function isDetailKey(key: readonly unknown[]): boolean {
  return key[1] === 'detail';
}
