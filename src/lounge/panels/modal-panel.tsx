import type { ReactNode } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { type Palette, usePaletteStyles } from '@/kit/palette/palette';

/** The window of the choosers: a panel over the dimmed screen. The widths and heights are shares of the screen. */
export function ModalPanel({
  visible,
  onClose,
  width,
  maxHeight,
  children,
}: {
  visible: boolean;
  onClose: () => void;
  width: `${number}%`;
  maxHeight: `${number}%`;
  children: ReactNode;
}) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <Modal visible={visible} transparent animationType="fade" onRequestClose={onClose}>
      <View style={styles.backdrop}>
        <View style={[styles.panel, { width, maxHeight }]}>{children}</View>
      </View>
    </Modal>
  );
}

function makeStyles({ colors, spacing, radius }: Palette) {
  return StyleSheet.create({
    backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.scrim },
    panel: { padding: spacing(6), borderRadius: radius.tray, backgroundColor: colors.surface },
  });
}
