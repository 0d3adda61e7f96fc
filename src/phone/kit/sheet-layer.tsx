import type { ReactNode } from 'react';
import { Modal, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { type Palette, sheetTurns, usePaletteStyles } from '@/kit';

interface SheetLayerProps {
  visible: boolean;
  onClose: () => void;
  /** Spoken for the scrim, which closes too. */
  closeLabel: string;
  animation: 'fade' | 'slide';
  children: ReactNode;
}

function makeStyles({ colors }: Palette) {
  return StyleSheet.create({
    fill: { flex: 1, justifyContent: 'flex-end' },
    scrim: { ...StyleSheet.absoluteFill, backgroundColor: colors.scrim },
  });
}

/** What lies over the page, with a sheet at its bottom. It stays as the window is turned now. */
export function SheetLayer({ visible, onClose, closeLabel, animation, children }: SheetLayerProps) {
  const { width, height } = useWindowDimensions();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Modal
      transparent
      statusBarTranslucent
      visible={visible}
      animationType={animation}
      supportedOrientations={sheetTurns(width, height)}
      onRequestClose={onClose}
    >
      <View style={styles.fill}>
        <Pressable style={styles.scrim} accessibilityRole="button" accessibilityLabel={closeLabel} onPress={onClose} />
        {children}
      </View>
    </Modal>
  );
}
