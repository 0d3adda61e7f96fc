import { memo } from 'react';
import { type LayoutRectangle, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, Icon, type Palette, StyledText, TickBox, usePalette, usePaletteStyles } from '@/kit';
import { PICK_COPY } from './copy';
import { PickStar } from './pick-star';

interface PickRowProps {
  id: string;
  label: string;
  disabled?: boolean;
  fixed?: boolean;
  selected: boolean;
  ticked: boolean;
  starred: boolean;
  onSelect: (key: string) => void;
  onToggle?: (key: string) => void;
  onStar?: (key: string) => void;
  onMeasure?: (layout: LayoutRectangle) => void;
}

const SIDE = 52;

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: space.lg,
      borderBottomWidth: line.hair,
      borderBottomColor: colors.rule,
    },
    disabled: { opacity: 0.4 },
    main: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: SIDE,
      gap: space.sm,
      paddingVertical: space.sm,
    },
    off: { opacity: 0.45 },
    label: { flex: 1 },
    side: { width: SIDE, height: SIDE, alignItems: 'center', justifyContent: 'center' },
    end: { width: space.lg },
  });
}

/** One row of the sheet: what picks it, its tick and its star. A press draws only the rows that it changes. */
export const PickRow = memo(function PickRow({
  id,
  label,
  disabled = false,
  fixed = false,
  selected,
  ticked,
  starred,
  onSelect,
  onToggle,
  onStar,
  onMeasure,
}: PickRowProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const ticks = onToggle && !disabled && !fixed;
  const stars = onStar && !disabled;
  return (
    <View
      style={[styles.row, disabled && styles.disabled]}
      onLayout={onMeasure && (({ nativeEvent }) => onMeasure(nativeEvent.layout))}
    >
      <Focusable
        style={[styles.main, ticks && !ticked && styles.off]}
        disabled={disabled}
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ selected, disabled }}
        onPress={() => onSelect(id)}
      >
        <StyledText
          variant={selected ? 'label' : 'body'}
          color={selected ? colors.primary : colors.textPrimary}
          style={styles.label}
        >
          {label}
        </StyledText>
        {selected && <Icon name="check" size={20} color={colors.primary} />}
      </Focusable>
      {ticks && (
        <Focusable
          style={styles.side}
          accessibilityRole="checkbox"
          accessibilityLabel={t(ticked ? PICK_COPY.switchOff : PICK_COPY.switchOn, { name: label })}
          accessibilityState={{ checked: ticked }}
          onPress={() => onToggle(id)}
        >
          <TickBox on={ticked} />
        </Focusable>
      )}
      {stars && (
        <PickStar
          style={styles.side}
          label={label}
          lit={starred}
          size={20}
          color={colors.textTertiary}
          onPress={() => onStar(id)}
        />
      )}
      {!ticks && !stars && <View style={styles.end} />}
    </View>
  );
});
