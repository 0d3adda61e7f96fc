/** What another screen is asked to play. */
export interface SightFling {
  uri: string;
  title: string;
  /** Seconds; 0 for a live camera. */
  cursorSeconds: number;
  /** A live camera. */
  isWatch: boolean;
}
