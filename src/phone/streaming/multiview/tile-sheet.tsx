import { MULTIVIEW_WORDS } from '@/features/multiview/copy';
import { useTexts } from '@/foundation';
import { PickSheet } from '@/phone/kit/pick-sheet';
import { PHONE_MULTIVIEW_COPY } from './copy';

export type TileChoice = 'full' | 'change' | 'player' | 'remove';

interface TileSheetProps {
  visible: boolean;
  title: string;
  full: boolean;
  playable: boolean;
  onChoose: (choice: TileChoice) => void;
  onClose: () => void;
}

export function TileSheet({ visible, title, full, playable, onChoose, onClose }: TileSheetProps) {
  const t = useTexts();
  const options: { key: TileChoice; label: string; disabled?: boolean }[] = [
    { key: 'full', label: t(full ? PHONE_MULTIVIEW_COPY.exitFull : PHONE_MULTIVIEW_COPY.full) },
    { key: 'change', label: t(MULTIVIEW_WORDS.change) },
    { key: 'player', label: t(MULTIVIEW_WORDS.player), disabled: !playable },
    { key: 'remove', label: t(PHONE_MULTIVIEW_COPY.remove) },
  ];
  return (
    <PickSheet
      visible={visible}
      title={title}
      options={options}
      onSelect={(key) => onChoose(key as TileChoice)}
      onClose={onClose}
    />
  );
}
