/** Which track an engine is asked to play. */
export interface TrackPick {
  type: 'system' | 'disabled' | 'index' | 'language' | 'title' | 'auto' | 'resolution';
  value?: number | string;
}
