import { useSight } from '@/cameras/ledger';
import { SightPreferences, type SightPreferencesProps } from './sight-preferences';

/** The camera is the store's, as it is now. */
export default function SightPrefsLayer({
  sightId,
  ...ways
}: { sightId: string } & Omit<SightPreferencesProps, 'camera'>) {
  const camera = useSight(sightId);
  return camera && <SightPreferences camera={camera} {...ways} />;
}
