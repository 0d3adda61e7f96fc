import { useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { COPY } from '@/phone/kit/copy';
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

function makeStyles({ colors, spacing }: Palette) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing(2),
      marginHorizontal: spacing(4),
      marginTop: spacing(2),
      marginBottom: spacing(3),
      paddingVertical: spacing(3),
      paddingHorizontal: spacing(4),
      backgroundColor: colors.surface,
    },
    name: { flexShrink: 1, fontWeight: '600' },
  });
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
  const styles = usePaletteStyles(makeStyles);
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
      <Focusable
        style={styles.bar}
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityHint={t(COPY.pickCategory)}
        onPress={() => setOpen(true)}
      >
        <StyledText numberOfLines={1} style={styles.name}>
          {label}
        </StyledText>
        <Icon name="chevron-down" size={20} />
      </Focusable>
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
