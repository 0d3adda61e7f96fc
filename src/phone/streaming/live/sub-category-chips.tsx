import type { SubCategoryMenu } from '@/features/stations/categories';
import { ChipStrip } from '@/phone/kit/chip-strip';

const ALL = 'all';

const keyOf = (id: number | null) => (id === null ? ALL : String(id));

interface SubCategoryChipsProps {
  menu: SubCategoryMenu | null;
  /** Null for no filter. */
  onPick: (subCategoryId: number | null) => void;
}

export function SubCategoryChips({ menu, onPick }: SubCategoryChipsProps) {
  if (!menu) return null;
  return (
    <ChipStrip
      options={menu.chips.map(({ id, label }) => ({ key: keyOf(id), label }))}
      value={keyOf(menu.selected)}
      onChange={(key) => onPick(key === ALL ? null : Number(key))}
    />
  );
}
