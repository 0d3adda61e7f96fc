import { useActiveViewerCard } from '@/features/viewers/choice';
import { VIEWER_COPY } from '@/features/viewers/copy';
import { ViewerEmblem } from '@/features/viewers/emblem';
import { useTexts } from '@/foundation';
import { Focusable } from '@/kit';

interface ViewerChipProps {
  onPress: () => void;
  size?: number;
}

/** Who is watching; a press lets somebody else watch. */
export function ViewerChip({ onPress, size = 32 }: ViewerChipProps) {
  const t = useTexts();
  const card = useActiveViewerCard();
  return (
    <Focusable
      onPress={onPress}
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={t(VIEWER_COPY.switchViewer)}
    >
      <ViewerEmblem size={size} url={card?.emblemUrl} name={card?.name} viewerNumber={card?.number} fallback="glyph" />
    </Focusable>
  );
}
