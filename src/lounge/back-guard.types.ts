/** Answers true when the page handled the press itself, false to let the host go on. */
export type BackFunction = () => boolean;

/** The holder in which a drawn page keeps its back function. */
export interface BackGuard {
  current: BackFunction | null;
}
