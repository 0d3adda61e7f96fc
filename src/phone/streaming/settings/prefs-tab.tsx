import { type PrefsWays, usePrefsFeed } from '@/features/account/settings/feed';
import { detailedTestUrl } from '@/features/diagnostics/checkup/detailed-test';
import { useSwitchViewer } from '@/features/viewers/choice';
import { StashEntry } from '@/phone/downloads/stash-entry';
import { openOutside } from '@/phone/shell/open-outside';
import { CheckupPanel } from '@/phone/streaming/sheets/checkup-panel';
import type { DeskStart } from '@/phone/streaming/viewers/desk.types';
import { ViewerStrip } from '@/phone/streaming/viewers/viewer-strip';
import { PrefsHub } from './prefs-hub';

const drawCheckup = () => <CheckupPanel onDetailed={() => openOutside(detailedTestUrl())} />;

interface PrefsTabProps extends PrefsWays {
  onViewers: (start: DeskStart) => void;
  onStashes: () => void;
}

/** The settings, with those who may watch at their head. */
export default function PrefsTab({ onViewers, onStashes, ...ways }: PrefsTabProps) {
  const switchTo = useSwitchViewer();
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
          <StashEntry onOpen={onStashes} />
        </>
      }
    />
  );
}
