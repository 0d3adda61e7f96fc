/** The second from which a reload starts: a seek that is under way counts before the position. */
export function restartSpot(pending: number | null | undefined, current: number | null): number | null {
  return pending ?? current;
}
