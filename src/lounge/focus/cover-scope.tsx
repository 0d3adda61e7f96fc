import { type ReactNode, useContext, useEffect, useMemo, useReducer, useState } from 'react';
import { useLatest } from '@/foundation';
import { LoungeEntryContext } from '@/kit/cards/tile-focus';
import { FocusSettledContext } from '@/kit/controls/focus-settled';
import { FrontScope } from '@/kit/pages/front-scope';
import { COVER_RETURN_MS, CoverWatch, type SettledValue } from './cover-watch';
import { EntryScope } from './entry-host';

export function useCoverSettled(covered: boolean, landed = false): SettledValue {
  const [watch] = useState(() => new CoverWatch(covered, landed));
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const ticket = watch.change(covered);
    if (ticket === null) return undefined;
    const timer = setTimeout(() => {
      if (watch.land(ticket)) redraw();
    }, COVER_RETURN_MS);
    return () => clearTimeout(timer);
  }, [watch, covered]);
  return watch.settled(covered);
}

/** Content that a page above it, or its hidden section, can cover: it then claims nothing and gets no focus back. */
export function LoungeCoverScope({
  covered,
  landed = false,
  children,
}: {
  covered: boolean;
  /** Read only when the scope is first drawn: focus counts as settled from the start. */
  landed?: boolean;
  children?: ReactNode;
}) {
  const parent = useContext(LoungeEntryContext);
  const first = useLatest(covered);
  const scope = useMemo(() => (parent ? new EntryScope(parent, first.current) : null), [parent, first]);
  useEffect(() => scope?.cover(covered), [scope, covered]);
  const settled = useCoverSettled(covered, landed);
  return (
    <LoungeEntryContext.Provider value={scope}>
      <FocusSettledContext.Provider value={settled}>
        <FrontScope front={!covered}>{children}</FrontScope>
      </FocusSettledContext.Provider>
    </LoungeEntryContext.Provider>
  );
}
