import { createContext, type ReactNode, useContext, useState } from 'react';
import { Modal, ScrollView, StyleSheet, TextInput, TVFocusGuideView, View } from 'react-native';
import { Button } from '@/kit/controls/button';
import { Focusable } from '@/kit/controls/focusable';
import { useErrantPickShield } from '@/kit/dialogs/errant-pick-shield';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { useLoungeLayer, useOverlayArmed } from '../focus/layers';

/** How far the scroll area reaches beyond the panel's inner edges, so that a grown chip isn't clipped. */
const EDGE = 12;

/** The panel's shield, so that its chips and buttons follow one clock; a chip outside any panel has none. */
const PanelShieldContext = createContext<(() => boolean) | null>(null);

export interface LoungeFilterPanelProps {
  visible: boolean;
  title: string;
  resetLabel: string;
  applyLabel: string;
  onReset: () => void;
  onApply: () => void;
  onClose: () => void;
  children?: ReactNode;
}

/** Several filters set at once; the owner keeps them and hides the panel. */
export function LoungeFilterPanel({
  visible,
  title,
  resetLabel,
  applyLabel,
  onReset,
  onApply,
  onClose,
  children,
}: LoungeFilterPanelProps) {
  const styles = usePaletteStyles(makeStyles);
  const { isRealPress } = useErrantPickShield(visible);
  const armed = useOverlayArmed(visible);
  useLoungeLayer(visible, onClose);
  const real = (press: () => void) => () => {
    if (isRealPress()) press();
  };
  return (
    <Modal visible={visible} transparent animationType="fade" onRequestClose={onClose}>
      <View style={styles.backdrop}>
        <TVFocusGuideView autoFocus={armed} trapFocusUp trapFocusDown trapFocusLeft trapFocusRight style={styles.panel}>
          <StyledText variant="title" numberOfLines={1}>
            {title}
          </StyledText>
          <PanelShieldContext.Provider value={isRealPress}>
            <ScrollView
              showsVerticalScrollIndicator={false}
              style={styles.scroll}
              contentContainerStyle={styles.content}
            >
              {children}
            </ScrollView>
          </PanelShieldContext.Provider>
          <View style={styles.buttons}>
            <Button title={resetLabel} variant="secondary" shape="soft" onPress={real(onReset)} style={styles.button} />
            <Button title={applyLabel} variant="primary" shape="soft" onPress={real(onApply)} style={styles.button} />
          </View>
        </TVFocusGuideView>
      </View>
    </Modal>
  );
}

export function LoungeFilterGroup({ title, children }: { title: string; children?: ReactNode }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.group}>
      <StyledText variant="caption" style={styles.groupTitle}>
        {title}
      </StyledText>
      <View style={styles.chips}>{children}</View>
    </View>
  );
}

export function LoungeFilterChip({
  label,
  selected,
  hasTVPreferredFocus,
  onPress,
}: {
  label: string;
  selected: boolean;
  hasTVPreferredFocus?: boolean;
  onPress: () => void;
}) {
  const palette = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const isRealPress = useContext(PanelShieldContext);
  return (
    <Focusable
      ring={false}
      hasTVPreferredFocus={hasTVPreferredFocus}
      onPress={() => {
        if (isRealPress === null || isRealPress()) onPress();
      }}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected }}
      style={[styles.chip, selected && styles.chipSelected]}
      focusedStyle={styles.chipFocused}
    >
      <StyledText
        variant="label"
        numberOfLines={1}
        color={selected ? palette.colors.onPrimary : palette.colors.textPrimary}
      >
        {label}
      </StyledText>
    </Focusable>
  );
}

/** A box for a typed number; the owner checks what was typed. */
export function LoungeNumberBox({
  placeholder,
  value,
  decimal = false,
  mark,
  onChangeText,
}: {
  placeholder: string;
  value: string;
  decimal?: boolean;
  mark?: string;
  onChangeText: (text: string) => void;
}) {
  const palette = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const [focused, setFocused] = useState(false);
  return (
    <View style={styles.numberRow}>
      <TextInput
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        placeholderTextColor={palette.colors.textSecondary}
        selectionColor={palette.colors.primary}
        keyboardType={decimal ? 'decimal-pad' : 'number-pad'}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[styles.number, focused && styles.numberFocused]}
      />
      {mark ? (
        <StyledText variant="heading" muted>
          {mark}
        </StyledText>
      ) : null}
    </View>
  );
}

function makeStyles({ colors, spacing, radius, typography }: Palette) {
  return StyleSheet.create({
    backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.scrim },
    panel: {
      width: 1100,
      maxWidth: '94%',
      maxHeight: '90%',
      padding: spacing(6),
      borderRadius: radius.tray,
      backgroundColor: colors.surface,
    },
    scroll: { marginHorizontal: -EDGE, flexShrink: 1 },
    content: { paddingHorizontal: EDGE, paddingBottom: EDGE },
    buttons: { flexDirection: 'row', gap: spacing(4), marginTop: spacing(6) },
    button: { flex: 1 },
    group: { marginTop: spacing(5) },
    groupTitle: {
      color: colors.textSecondary,
      fontWeight: '700',
      letterSpacing: 1,
      textTransform: 'uppercase',
      marginBottom: spacing(2),
    },
    chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing(2) },
    chip: {
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(2),
      borderRadius: radius.round,
      borderWidth: 3,
      borderColor: colors.clear,
      backgroundColor: colors.surfaceVariant,
    },
    chipSelected: { backgroundColor: colors.accent },
    chipFocused: { borderColor: colors.focus, transform: [{ scale: 1.06 }] },
    numberRow: { flexDirection: 'row', alignItems: 'center', gap: spacing(2) },
    number: {
      width: 220,
      minHeight: 64,
      paddingHorizontal: spacing(4),
      borderRadius: radius.round,
      borderWidth: 3,
      borderColor: colors.clear,
      backgroundColor: colors.surfaceVariant,
      color: colors.textPrimary,
      fontSize: typography.body.fontSize,
    },
    numberFocused: { borderColor: colors.focus },
  });
}
