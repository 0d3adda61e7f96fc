import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useChooser } from '@/features/viewers/chooser-state';
import { CHOOSER_COPY, VIEWER_COPY } from '@/features/viewers/copy';
import { EmblemAddTile, EmblemTile } from '@/features/viewers/emblem-tiles';
import type { Viewer } from '@/features/viewers/records.types';
import { useTexts } from '@/foundation';
import { Button, FaultNotice, type Palette, Spinner, StyledText, usePaletteStyles } from '@/kit';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { PHONE_VIEWER_COPY } from './copy';

interface ViewerChooserProps {
  autoChooseSingle?: boolean;
  /** A press changes a viewer from the start. */
  startEditing?: boolean;
  corner?: ReactNode;
  onChosen: (viewer: Viewer) => void;
  onEdit: (viewer: Viewer) => void;
  onAdd: () => void;
}

/** Asks who is watching. */
export function ViewerChooser({ corner, onAdd, ...ways }: ViewerChooserProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { roster, editing, waits, parts, takesNew, flipEditing, press, retry } = useChooser({
    ...ways,
    hasCorner: Boolean(corner),
  });
  if (waits) {
    return (
      <LayerFrame>
        <Spinner />
      </LayerFrame>
    );
  }
  return (
    <LayerFrame>
      <View style={styles.header}>
        <StyledText variant="title" accessibilityRole="header" tKey={CHOOSER_COPY.title} style={styles.title} />
        {parts.corner && <View style={styles.corner}>{corner}</View>}
      </View>
      {parts.fault && (
        <FaultNotice message={t(CHOOSER_COPY.fault)} retryLabel={t(CHOOSER_COPY.retry)} onRetry={retry} />
      )}
      {parts.tiles && (
        <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.tiles}>
          {roster.map((viewer) => (
            <EmblemTile
              key={viewer.number}
              variant="chooser"
              url={viewer.emblemUrl}
              name={viewer.name}
              viewerNumber={viewer.number}
              label={viewer.name || t(VIEWER_COPY.nameless)}
              editing={editing}
              onPress={() => press(viewer)}
              onLongPress={() => ways.onEdit(viewer)}
            />
          ))}
          {takesNew && <EmblemAddTile variant="chooser" label={t(PHONE_VIEWER_COPY.add)} onPress={onAdd} />}
        </ScrollView>
      )}
      {parts.editDock && (
        <Button
          shape="soft"
          variant={editing ? 'ink' : 'secondary'}
          title={t(editing ? CHOOSER_COPY.done : CHOOSER_COPY.edit)}
          onPress={flipEditing}
          style={styles.edit}
        />
      )}
    </LayerFrame>
  );
}

function makeStyles({ controlHeight, spacing }: Palette) {
  return StyleSheet.create({
    header: {
      alignItems: 'center',
      justifyContent: 'center',
      minHeight: controlHeight,
      marginTop: spacing(4),
      paddingHorizontal: spacing(16),
    },
    title: { textAlign: 'center' },
    corner: { position: 'absolute', right: spacing(4) },
    tiles: {
      flexGrow: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'flex-start',
      alignContent: 'center',
      justifyContent: 'center',
      gap: spacing(6),
      padding: spacing(6),
    },
    edit: { alignSelf: 'center', marginTop: spacing(3), marginBottom: spacing(6) },
  });
}
