import type { PhoneHost } from '@/phone/shell/host.types';
import { stashShowing } from './plans';
import type { StashItem } from './stash.types';

/** Where the rows of the downloads lead. */
export function stashWays({ play, openDetail }: Pick<PhoneHost, 'play' | 'openDetail'>) {
  return {
    onPlay: (item: StashItem) => {
      const showing = stashShowing(item);
      if (showing) play(showing);
    },
    onOpen: ({ ref }: StashItem) => {
      if (ref?.kind === 'reel') openDetail('reel', ref.reelId);
      else if (ref) openDetail('saga', ref.sagaId);
    },
  };
}
