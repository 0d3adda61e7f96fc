import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Station } from '@/features/stations/records.types';
import { useTexts } from '@/foundation';
import { Focusable, type FocusNode, Icon, type Palette, Photo, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { MULTIVIEW_WORDS } from '../copy';
import type { PickerRow } from '../picker-rows';
import { PICKER_LOGO_H, PICKER_LOGO_W, PICKER_ROW_H } from './tv-layout';

interface MultiviewPickerRowProps {
  row: PickerRow<Station>;
  lands: boolean;
  nodeRef?: (node: FocusNode | null) => void;
  onFocus: () => void;
  onPress: (row: PickerRow<Station>) => void;
}

/** A station, and whether it is among the tiles. One that finds no room still takes focus. */
export const MultiviewPickerRow = memo(function MultiviewPickerRow(props: MultiviewPickerRowProps) {
  const { row, lands, nodeRef, onFocus, onPress } = props;
  const { station, added, disabled } = row;
  const t = useTexts();
  const { colors, radius } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const ink = added ? colors.accent : colors.textSecondary;
  const programme = station.onNow?.title.trim();
  return (
    <Focusable
      ref={nodeRef}
      ring="border"
      hasTVPreferredFocus={lands}
      onFocus={onFocus}
      onPress={() => onPress(row)}
      accessibilityRole="button"
      accessibilityLabel={station.name}
      accessibilityState={{ selected: added, disabled }}
      style={[styles.row, disabled && styles.disabled]}
      focusedStyle={styles.lit}
    >
      <Photo
        url={station.logo}
        width={PICKER_LOGO_W}
        height={PICKER_LOGO_H}
        radius={radius.art}
        fit="contain"
        title={station.name}
      />
      <View style={styles.names}>
        <StyledText variant="heading" numberOfLines={1}>
          {station.name}
        </StyledText>
        {programme ? (
          <StyledText variant="caption" muted numberOfLines={1}>
            {programme}
          </StyledText>
        ) : null}
      </View>
      <Icon name={added ? 'check' : 'plus'} color={ink} />
      <StyledText color={ink}>{t(added ? MULTIVIEW_WORDS.added : MULTIVIEW_WORDS.add)}</StyledText>
    </Focusable>
  );
});

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    row: {
      height: PICKER_ROW_H,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      paddingHorizontal: spacing(3),
      borderRadius: radius.soft,
    },
    lit: { backgroundColor: colors.surfaceVariant },
    disabled: { opacity: 0.4 },
    names: { flex: 1 },
  });
