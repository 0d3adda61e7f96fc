import { useTexts } from '@/foundation';
import { OfflinePage } from '@/kit';
import { LAUNCH_COPY } from './launch/copy';

/** What a signed-in device without a line can do. */
export interface UnpluggedWays {
  retry: () => void;
  retrying: boolean;
  signOut: () => void;
}

export function PlainUnplugged({ retry, retrying, signOut }: UnpluggedWays) {
  const t = useTexts();
  return (
    <OfflinePage onRetry={retry} retrying={retrying} secondaryLabel={t(LAUNCH_COPY.signOut)} onSecondary={signOut} />
  );
}
