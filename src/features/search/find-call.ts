/** The rail's request to the search page: to type, or to set filters. */
export interface FindCall {
  mode: 'type' | 'filters';
  /** Rises with every request, so that the same one counts again. */
  at: number;
}

export function nextFindCall(previous: FindCall | null, mode: FindCall['mode']): FindCall {
  return { mode, at: (previous?.at ?? 0) + 1 };
}
