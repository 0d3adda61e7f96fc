/** Nothing but a spinner while the roster comes, and while the only viewer is being chosen. */
export function chooserWaits({ loading, faulted, sole }: { loading: boolean; faulted: boolean; sole: boolean }) {
  return !faulted && (loading || sole);
}

/** What a chooser of viewers draws. */
export function chooserParts({
  isError,
  hasCorner,
  rosterSize,
}: {
  isError: boolean;
  hasCorner: boolean;
  rosterSize: number;
}) {
  return { corner: hasCorner, fault: isError, tiles: !isError, editDock: !isError && rosterSize > 0 };
}
