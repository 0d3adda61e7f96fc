import { StyleSheet, View } from 'react-native';
import type { Sort } from '@/features/stations/queries';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { PickBar } from '@/phone/kit/pick-bar';
import { COPY } from './copy';

/** Text keys: what the button shows for each order, and what it says a press leads to. */
export interface SortWords {
  asc: string;
  desc: string;
  toAsc: string;
  toDesc: string;
}

const ALPHABET: SortWords = {
  asc: COPY.sortAsc,
  desc: COPY.sortDesc,
  toAsc: COPY.sortToAsc,
  toDesc: COPY.sortToDesc,
};

interface SortBarProps {
  label: string;
  sort: Sort;
  onPick: () => void;
  onFlip: () => void;
  words?: SortWords;
}

function makeStyles({ colors, controlHeight, radius, spacing }: Palette) {
  const cell = {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing(2),
    minHeight: controlHeight,
    paddingHorizontal: spacing(4),
    borderRadius: radius.soft,
    backgroundColor: colors.surfaceVariant,
  } as const;
  return StyleSheet.create({
    bar: { flexDirection: 'row', gap: spacing(2), paddingHorizontal: spacing(4), paddingVertical: spacing(2) },
    pick: { flex: 1, marginHorizontal: 0, marginTop: 0, marginBottom: 0 },
    sort: cell,
    turned: { transform: [{ rotate: '180deg' }] },
  });
}

/** What is shown, which leads to its picker, and the order of the list below. */
export function SortBar({ label, sort, onPick, onFlip, words = ALPHABET }: SortBarProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const desc = sort === 'desc';
  const ink = desc ? colors.accentInk : colors.textPrimary;
  return (
    <View style={styles.bar}>
      <PickBar style={styles.pick} label={label} onPress={onPick} />
      <Focusable
        style={styles.sort}
        accessibilityRole="button"
        accessibilityLabel={t(desc ? words.toAsc : words.toDesc)}
        onPress={onFlip}
      >
        <StyledText variant="caption" color={ink}>
          {t(desc ? words.desc : words.asc)}
        </StyledText>
        <View style={desc && styles.turned}>
          <Icon name="chevron-down" size={16} color={ink} />
        </View>
      </Focusable>
    </View>
  );
}
