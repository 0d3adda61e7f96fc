import { type PrefsWays, usePrefsFeed } from '@/features/account/settings/feed';
import { detailedTestUrl } from '@/features/diagnostics/checkup/detailed-test';
import { useSwitchViewer } from '@/features/viewers/choice';
import { useTexts } from '@/foundation';
import { STASH_COPY } from '@/phone/downloads/copy';
import { useStashCoordinator } from '@/phone/downloads/stashes';
import { openOutside } from '@/phone/kit/open-outside';
import { PrefCard } from '@/phone/kit/pref-card';
import { PrefLine } from '@/phone/kit/pref-line';
import { CheckupPanel } from '@/phone/streaming/sheets/checkup-panel';
import { LOUNGE_COPY } from '@/phone/streaming/sign-in/copy';
import type { DeskStart } from '@/phone/streaming/viewers/desk.types';
import { ViewerStrip } from '@/phone/streaming/viewers/viewer-strip';
import { PrefsHub } from './prefs-hub';

const drawCheckup = () => <CheckupPanel onDetailed={() => openOutside(detailedTestUrl())} />;

interface PrefsTabProps extends PrefsWays {
  onViewers: (start: DeskStart) => void;
  onStashes: () => void;
  /** A television that asks for it tells the viewer to look here. */
  onSendToLounge: () => void;
}

/** The settings, with those who may watch at their head. */
export default function PrefsTab({ onViewers, onStashes, onSendToLounge, ...ways }: PrefsTabProps) {
  const t = useTexts();
  const switchTo = useSwitchViewer();
  const { canCopy } = useStashCoordinator();
  return (
    <PrefsHub
      {...usePrefsFeed(ways)}
      checkup
      drawCheckup={drawCheckup}
      lead={
        <>
          <ViewerStrip
            onSwitch={switchTo}
            onEdit={(viewer) => onViewers({ page: 'editor', viewer })}
            onAdd={() => onViewers({ page: 'editor' })}
          />
          <PrefCard>
            {canCopy && <PrefLine icon="download" label={t(STASH_COPY.downloads)} onPress={onStashes} />}
            <PrefLine icon="tv" label={t(LOUNGE_COPY.title)} onPress={onSendToLounge} />
          </PrefCard>
        </>
      }
    />
  );
}
