import { ScrollView, StyleSheet, View } from 'react-native';
import { VIEWER_COPY } from '@/features/viewers/copy';
import { hasViewerRoom } from '@/features/viewers/drafts';
import { EmblemAddTile, EmblemTile } from '@/features/viewers/emblem-tiles';
import { useViewers } from '@/features/viewers/queries';
import type { Viewer } from '@/features/viewers/records.types';
import { useTexts } from '@/foundation';
import { type Palette, usePaletteStyles } from '@/kit';
import { useActiveViewer } from '@/state';
import { PHONE_VIEWER_COPY } from './copy';

interface ViewerStripProps {
  onSwitch: (viewer: Viewer) => void;
  onEdit: (viewer: Viewer) => void;
  onAdd: () => void;
}

/** Everybody who may watch, side by side; a long press changes one of them. */
export function ViewerStrip({ onSwitch, onEdit, onAdd }: ViewerStripProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { viewer: active } = useActiveViewer();
  const { data: roster } = useViewers();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.row}
    >
      {roster?.map((viewer) => (
        <EmblemTile
          key={viewer.number}
          variant="menu"
          url={viewer.emblemUrl}
          name={viewer.name}
          viewerNumber={viewer.number}
          label={viewer.name || t(VIEWER_COPY.nameless)}
          current={viewer.number === active}
          onPress={() => onSwitch(viewer)}
          onLongPress={() => onEdit(viewer)}
        />
      ))}
      {hasViewerRoom(roster) && (
        <View style={styles.add}>
          <EmblemAddTile variant="menu" accessibilityLabel={t(PHONE_VIEWER_COPY.add)} onPress={onAdd} />
        </View>
      )}
    </ScrollView>
  );
}

function makeStyles({ line, space, spacing }: Palette) {
  return StyleSheet.create({
    strip: { flexGrow: 0 },
    // Level with the emblems inside their rings.
    add: { paddingTop: line.ring + space.hair },
    row: { gap: spacing(3), paddingHorizontal: spacing(4), paddingVertical: spacing(2) },
  });
}
