import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FIND_COPY } from '@/features/search/copy';
import { useTexts } from '@/foundation';
import { Button, type Palette, usePaletteStyles } from '@/kit';
import { PHONE_FIND_COPY } from '@/phone/kit/copy';
import { DrawerSheet } from '@/phone/kit/drawer-sheet';

interface FilterDrawerProps {
  visible: boolean;
  onReset: () => void;
  onApply: () => void;
  /** Called when the viewer leaves without applying anything. */
  onClose: () => void;
  children: ReactNode;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    footer: { flexDirection: 'row', gap: spacing(3) },
    // Half of a narrow sheet is less than such a button takes by itself.
    button: { flex: 1, minWidth: 0 },
  });
}

/** Filters to choose, of which nothing stays unless it is applied. */
export function FilterDrawer({ visible, onReset, onApply, onClose, children }: FilterDrawerProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  return (
    <DrawerSheet
      visible={visible}
      onClose={onClose}
      title={t(FIND_COPY.filters)}
      closeLabel={t(PHONE_FIND_COPY.closeFilters)}
      footer={
        <View style={styles.footer}>
          <Button shape="soft" style={styles.button} variant="secondary" title={t(FIND_COPY.reset)} onPress={onReset} />
          <Button shape="soft" style={styles.button} title={t(FIND_COPY.apply)} onPress={onApply} />
        </View>
      }
    >
      {children}
    </DrawerSheet>
  );
}
