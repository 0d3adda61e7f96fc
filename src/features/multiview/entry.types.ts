/** With what multiview opens: nothing, the station to land on, or the name of one for which there was no room. */
export type MultiviewEntry =
  { owner?: undefined; full?: undefined } | { owner: string; full?: undefined } | { full: string; owner?: undefined };
