import { latePage } from '@/shell/late-page';
import { PlainUnplugged, type UnpluggedWays } from '@/shell/plain-unplugged';

/** A part that was never loaded doesn't come without a line. */
export const unpluggedPage = latePage<UnpluggedWays>(() =>
  import('./unplugged-host').catch(() => ({ default: PlainUnplugged })),
);
