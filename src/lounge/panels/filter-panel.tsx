import { createContext, type ReactNode, useContext } from 'react';
import { ScrollView, StyleSheet, TextInput, TVFocusGuideView, View } from 'react-native';
import { Button } from '@/kit/controls/button';
import { Focusable } from '@/kit/controls/focusable';
import { useLit } from '@/kit/controls/lit';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { GroupPanel, PanelGroupTitle, usePanelPresses } from './modal-panel';

/** How far the scroll area reaches beyond the panel's inner edges, so that a grown chip isn't clipped. */
const EDGE = 12;

/** Tells whether a press was meant, for all chips and buttons of a panel. A chip outside any panel has none. */
const PanelShieldContext = createContext<(() => boolean) | null>(null);

interface LoungeFilterPanelProps {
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
  const { isRealPress, real } = usePanelPresses(visible, onClose);
  return (
    <GroupPanel visible={visible} title={title} onClose={onClose} style={styles.panel}>
      <PanelShieldContext.Provider value={isRealPress}>
        <ScrollView showsVerticalScrollIndicator={false} style={styles.scroll} contentContainerStyle={styles.content}>
          {children}
        </ScrollView>
      </PanelShieldContext.Provider>
      <View style={styles.buttons}>
        <Button title={resetLabel} variant="secondary" shape="soft" onPress={real(onReset)} style={styles.button} />
        <Button title={applyLabel} variant="primary" shape="soft" onPress={real(onApply)} style={styles.button} />
      </View>
    </GroupPanel>
  );
}

export function LoungeFilterGroup({ title, children }: { title: string; children?: ReactNode }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View>
      <PanelGroupTitle>{title}</PanelGroupTitle>
      <TVFocusGuideView trapFocusLeft trapFocusRight style={styles.chips}>
        {children}
      </TVFocusGuideView>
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
        color={selected ? palette.colors.onAccent : palette.colors.textPrimary}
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
  const { lit, follow } = useLit();
  return (
    <View style={styles.numberRow}>
      <TextInput
        value={value}
        onChangeText={onChangeText}
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        placeholderTextColor={palette.colors.textSecondary}
        selectionColor={palette.colors.primary}
        keyboardType={decimal ? 'decimal-pad' : 'number-pad'}
        {...follow}
        style={[styles.number, lit && styles.numberFocused]}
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
    panel: { width: 1100, maxWidth: '94%', maxHeight: '90%' },
    scroll: { marginHorizontal: -EDGE, flexShrink: 1 },
    content: { paddingHorizontal: EDGE, paddingBottom: EDGE },
    buttons: { flexDirection: 'row', gap: spacing(4), marginTop: spacing(6) },
    button: { flex: 1 },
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
      // The border is the mark. Without a style a browser ignores the width.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    numberFocused: { borderColor: colors.focus },
  });
}
