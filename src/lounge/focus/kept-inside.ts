import { useMemo, useState } from 'react';

/** For a guide over other content: focus has to come in before the guide can keep it. */
export function useKeptInside() {
  const [entered, setEntered] = useState(false);
  return useMemo(
    () => ({
      guide: {
        autoFocus: true,
        trapFocusUp: entered,
        trapFocusDown: entered,
        trapFocusLeft: entered,
        trapFocusRight: entered,
      },
      enter: () => setEntered(true),
    }),
    [entered],
  );
}
