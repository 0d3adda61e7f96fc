import { memo, useState } from 'react';
import { PINS_COPY } from '@/features/hub/copy';
import type { CatalogueCard } from '@/features/hub/list-records';
import { useHubOpen } from '@/features/hub/opening';
import { usePinControl } from '@/features/hub/overrides';
import { pinCardMarks, pinShelfHold } from '@/features/hub/pin-marks';
import { useTexts } from '@/foundation';
import { type ArtShape, CoverCard } from '@/kit';
import { useLaunchMark } from '@/state';
import { approveRemoval } from './approve-removal';
import { notifyPinFailure } from './notify-pin-failure';
import { StationSheet } from './station-sheet';

interface PinCardProps {
  item: CatalogueCard;
  width: number;
  height: number;
  shape: ArtShape;
}

/** One of the viewer's pins, with how far it was watched. */
export const PinCard = memo(function PinCard({ item, width, height, shape }: PinCardProps) {
  const t = useTexts();
  const { kind, id, title, art } = item;
  const open = useHubOpen();
  const { pinned, flip } = usePinControl({ kind, id, pinned: item.pinned }, notifyPinFailure);
  const badge = useLaunchMark(kind === 'station' ? id : null) ?? undefined;
  const [menu, setMenu] = useState(false);
  const { bar, barLabel, overlay } = pinCardMarks(item);
  const hold = () => {
    if (kind === 'station') setMenu(true);
    else if (pinShelfHold(pinned) === 'flip') flip();
    else approveRemoval(PINS_COPY.unpinTitle, title, flip);
  };
  return (
    <>
      <CoverCard
        url={art}
        title={title}
        hideTitle
        width={width}
        height={height}
        shape={shape}
        pinned={pinned}
        badge={badge}
        progress={bar}
        progressLabel={barLabel ? t(barLabel) : undefined}
        overlayLabel={overlay ? t(overlay) : undefined}
        onPress={() => open({ kind, id, title })}
        onLongPress={hold}
      />
      {menu && <StationSheet station={item} place="pins" onClose={() => setMenu(false)} />}
    </>
  );
});
