import { useMemo } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Focusable } from '@/kit/controls/focusable';
import { useErrantPickShield } from '@/kit/dialogs/errant-pick-shield';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { useLoungeLayer } from '../focus/layers';
import { ringRoomScroll } from '../focus/tile-rows';
import { ModalPanel } from './modal-panel';

export interface LoungeMenuOption {
  key: string;
  label: string;
}

export interface LoungeActionMenuProps {
  visible: boolean;
  title: string;
  options: readonly LoungeMenuOption[];
  onSelect: (key: string) => void;
  onClose: () => void;
}

/** The small menu of a long press; its owner hides it. */
export function LoungeActionMenu({ visible, title, options, onSelect, onClose }: LoungeActionMenuProps) {
  const palette = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const room = useMemo(() => ringRoomScroll(palette.focus), [palette]);
  const { isRealPress } = useErrantPickShield(visible);
  useLoungeLayer(visible, onClose);
  return (
    <ModalPanel visible={visible} onClose={onClose} width="46%" maxHeight="70%">
      <StyledText variant="title" numberOfLines={1} style={styles.title}>
        {title}
      </StyledText>
      <ScrollView showsVerticalScrollIndicator={false} style={room.view} contentContainerStyle={room.content}>
        {options.map((option, index) => (
          <Focusable
            key={option.key}
            hasTVPreferredFocus={index === 0}
            onPress={() => {
              if (isRealPress()) onSelect(option.key);
            }}
            accessibilityRole="button"
            accessibilityLabel={option.label}
            style={styles.option}
            focusedStyle={styles.optionFocused}
          >
            <StyledText variant="heading">{option.label}</StyledText>
          </Focusable>
        ))}
      </ScrollView>
    </ModalPanel>
  );
}

function makeStyles({ colors, spacing, radius }: Palette) {
  return StyleSheet.create({
    title: { marginBottom: spacing(4) },
    option: { padding: spacing(3), borderRadius: radius.snug },
    optionFocused: { backgroundColor: colors.primaryWash },
  });
}
