import { CheckupPane } from '@/features/diagnostics/checkup/screens/checkup-pane';
import type { BackGuard } from '@/lounge';
import { type PrefsWays, usePrefsFeed } from '../feed';
import { PrefsHubPage } from './prefs-hub-page';

interface LoungePrefsSlotProps extends PrefsWays {
  backGuard: BackGuard | null;
}

/** The settings section, with what it needs to know of the other features. */
export default function LoungePrefsSlot({ backGuard, ...ways }: LoungePrefsSlotProps) {
  return <PrefsHubPage {...usePrefsFeed(ways)} backGuard={backGuard} Checkup={CheckupPane} />;
}
