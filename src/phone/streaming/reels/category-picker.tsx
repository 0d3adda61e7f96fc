import { useMemo, useState } from 'react';
import { useTexts } from '@/foundation';
import { COPY } from '@/phone/kit/copy';
import { PickBar } from '@/phone/kit/pick-bar';
import { PickSheet } from '@/phone/kit/pick-sheet';

const ALL = 'all';

interface Category {
  id: number;
  name: string;
}

interface CategoryPickerProps<Item extends Category> {
  categories: readonly Item[];
  selectedId?: number | null;
  /** Null for all of them. */
  onPick: (category: Item | null) => void;
  /** With both, each category has a tick. */
  onKeys?: ReadonlySet<string>;
  onToggle?: (key: string) => void;
}

/** Names the category that is shown, and leads to the others. */
export function CategoryPicker<Item extends Category>({
  categories,
  selectedId = null,
  onPick,
  onKeys,
  onToggle,
}: CategoryPickerProps<Item>) {
  const t = useTexts();
  const [open, setOpen] = useState(false);
  const options = useMemo(
    () => [
      { key: ALL, label: t(COPY.all), fixed: true },
      ...categories.map(({ id, name }) => ({ key: String(id), label: name })),
    ],
    [categories, t],
  );
  const selected = categories.find(({ id }) => id === selectedId);
  const label = selected?.name ?? t(COPY.all);
  return (
    <>
      <PickBar label={label} hint={t(COPY.pickCategory)} onPress={() => setOpen(true)} />
      <PickSheet
        visible={open}
        title={t(COPY.pickCategory)}
        options={options}
        selectedKey={selected ? String(selected.id) : ALL}
        onKeys={onKeys}
        onToggle={onToggle}
        onSelect={(key) => {
          setOpen(false);
          onPick(categories.find(({ id }) => String(id) === key) ?? null);
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
