/** With what multiview opens: nothing in mind, the station to land on, or the name of one that found no room. */
export type MultiviewEntry =
  { owner?: undefined; full?: undefined } | { owner: string; full?: undefined } | { full: string; owner?: undefined };
