import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { chooserParts, chooserWaits } from '@/features/viewers/chooser-parts';
import { CHOOSER_COPY, VIEWER_COPY } from '@/features/viewers/copy';
import { hasViewerRoom } from '@/features/viewers/drafts';
import { EmblemAddTile, EmblemTile } from '@/features/viewers/emblem-tiles';
import { useViewers } from '@/features/viewers/queries';
import type { Viewer } from '@/features/viewers/records.types';
import { useTexts } from '@/foundation';
import { Button, FaultNotice, Page, type Palette, Spinner, StyledText, useHeldFault, usePaletteStyles } from '@/kit';
import { PHONE_VIEWER_COPY } from './copy';
import { ALL_EDGES } from './edges';

const NOBODY: readonly Viewer[] = [];

export interface ViewerChooserProps {
  autoChooseSingle?: boolean;
  /** A press changes a viewer from the start. */
  startEditing?: boolean;
  corner?: ReactNode;
  onChosen: (viewer: Viewer) => void;
  onEdit: (viewer: Viewer) => void;
  onAdd: () => void;
}

/** Asks who is watching. */
export function ViewerChooser({
  autoChooseSingle = false,
  startEditing = false,
  corner,
  onChosen,
  onEdit,
  onAdd,
}: ViewerChooserProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { data: roster = NOBODY, isLoading, isError, isFetching, refetch } = useViewers();
  const { showError, hold } = useHeldFault(isError, isFetching);
  const [editing, setEditing] = useState(startEditing);

  const sole = autoChooseSingle && !isLoading && !isError && roster.length === 1 ? roster[0] : undefined;
  useEffect(() => {
    if (sole) onChosen(sole);
  }, [sole, onChosen]);

  if (chooserWaits({ loading: isLoading, faulted: showError, sole: sole !== undefined })) {
    return (
      <Page edges={ALL_EDGES}>
        <Spinner />
      </Page>
    );
  }
  const parts = chooserParts({ isError: showError, hasCorner: Boolean(corner), rosterSize: roster.length });
  const press = (viewer: Viewer) => {
    if (!editing) return onChosen(viewer);
    setEditing(false);
    return onEdit(viewer);
  };
  return (
    <Page edges={ALL_EDGES}>
      <View style={styles.header}>
        <StyledText variant="title" numberOfLines={1} accessibilityRole="header" tKey={CHOOSER_COPY.title} />
        {parts.corner && <View style={styles.corner}>{corner}</View>}
      </View>
      {parts.fault && (
        <FaultNotice
          message={t(CHOOSER_COPY.fault)}
          retryLabel={t(CHOOSER_COPY.retry)}
          onRetry={() => {
            hold();
            void refetch();
          }}
        />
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
              onLongPress={() => onEdit(viewer)}
            />
          ))}
          {!editing && hasViewerRoom(roster) && (
            <EmblemAddTile variant="chooser" label={t(PHONE_VIEWER_COPY.add)} onPress={onAdd} />
          )}
        </ScrollView>
      )}
      {parts.editDock && (
        <Button
          shape="soft"
          variant={editing ? 'ink' : 'secondary'}
          title={t(editing ? CHOOSER_COPY.done : CHOOSER_COPY.edit)}
          onPress={() => setEditing(!editing)}
          style={styles.edit}
        />
      )}
    </Page>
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
