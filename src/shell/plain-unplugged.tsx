import { useEffect } from 'react';
import { useTexts } from '@/foundation';
import { OfflinePage } from '@/kit';
import { useIsUnplugged } from '@/state';
import { LAUNCH_COPY } from './launch/copy';

/** What a signed-in device without a line can do. */
export interface UnpluggedWays {
  retry: () => void;
  retrying: boolean;
  signOut: () => void;
}

/** Goes on by itself once there is a line: a television is often on before its router, and here is nothing to watch. */
export function PlainUnplugged({ retry, retrying, signOut }: UnpluggedWays) {
  const t = useTexts();
  const unplugged = useIsUnplugged();
  useEffect(() => {
    if (!unplugged) retry();
  }, [unplugged, retry]);
  return (
    <OfflinePage onRetry={retry} retrying={retrying} secondaryLabel={t(LAUNCH_COPY.signOut)} onSecondary={signOut} />
  );
}
