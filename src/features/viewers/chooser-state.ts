import { useEffect, useState } from 'react';
import { useQueryFault } from '@/kit';
import { useDeps } from '@/state';
import { maySkipChoice } from './choice';
import { chooserParts, chooserWaits } from './chooser-parts';
import { hasViewerRoom } from './drafts';
import { useViewers } from './queries';
import type { Viewer } from './records.types';

const NOBODY: readonly Viewer[] = [];

interface ChooserWays {
  /** The only viewer needn't be asked. */
  autoChooseSingle?: boolean;
  /** A press changes a viewer from the start. */
  startEditing?: boolean;
  hasCorner: boolean;
  onChosen: (viewer: Viewer) => void;
  onEdit: (viewer: Viewer) => void;
}

/** Who may watch, to be chosen or changed by a press. */
export function useChooser({
  autoChooseSingle = false,
  startEditing = false,
  hasCorner,
  onChosen,
  onEdit,
}: ChooserWays) {
  // Somebody may have been added on another device.
  const query = useViewers({ anew: true });
  const { data: roster = NOBODY, isFetching, isError } = query;
  const isLoading = isFetching && roster.length === 0;
  const { showError, retry } = useQueryFault(query, true);
  const [editing, setEditing] = useState(startEditing);

  const { session } = useDeps();
  const skips = autoChooseSingle && maySkipChoice(session);
  const sole = skips && !isLoading && !isError && roster.length === 1 ? roster[0] : undefined;
  useEffect(() => {
    if (sole) onChosen(sole);
  }, [sole, onChosen]);

  return {
    roster,
    editing,
    waits: chooserWaits({ loading: isLoading, faulted: showError, sole: sole !== undefined }),
    parts: chooserParts({ isError: showError, hasCorner, rosterSize: roster.length }),
    takesNew: !editing && hasViewerRoom(roster),
    flipEditing: () => setEditing(!editing),
    press: (viewer: Viewer) => {
      if (!editing) return onChosen(viewer);
      setEditing(false);
      return onEdit(viewer);
    },
    retry,
  };
}
