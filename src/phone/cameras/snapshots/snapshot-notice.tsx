import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { SNAPSHOT_COPY } from './copy';
import type { SnapshotStatus } from './snapshot-action';

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    place: { alignItems: 'center' },
    pill: { paddingHorizontal: space.md, paddingVertical: space.sm, backgroundColor: colors.mediaScrim },
    failed: { backgroundColor: colors.error },
  });
}

export interface SnapshotNoticeProps {
  status: SnapshotStatus;
  /** Leads to the pictures, once there is a new one. */
  onOpen?: () => void;
}

/** Tells how a snapshot goes. */
export function SnapshotNotice({ status, onOpen }: SnapshotNoticeProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  if (status === 'idle') return null;
  const words = (
    <StyledText variant="overline" color={colors.onMedia} numberOfLines={1}>
      {t(SNAPSHOT_COPY[status])}
    </StyledText>
  );
  return (
    <View pointerEvents="box-none" style={styles.place} accessibilityLiveRegion="polite">
      {status === 'saved' && onOpen ? (
        <Focusable accessibilityRole="button" style={styles.pill} onPress={onOpen}>
          {words}
        </Focusable>
      ) : (
        <View accessibilityRole="text" style={[styles.pill, status === 'failed' && styles.failed]}>
          {words}
        </View>
      )}
    </View>
  );
}
