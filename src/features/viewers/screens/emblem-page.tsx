import { useMemo } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { chunkRows, NO_EDGES, Page, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { LoungeLoading, loungeTilesPerRow, useMenuKey } from '@/lounge';
import { EDITOR_COPY } from '../copy';
import { orderedShelves, preferredEmblemId, shelfEmblems } from '../drafts';
import { EMBLEM_SIZES } from '../emblem';
import { EmblemTile } from '../emblem-tiles';
import { useEmblemShelves } from '../queries';
import type { Emblem, EmblemShelf } from '../records.types';

/** In steps of the grid. */
const SIDE = 10;
const GAP = 2;
/** What a tile's ring adds to its width. */
const RING_ROOM = 6;
const ROWS_BELOW = 6;

interface EmblemPageProps {
  selectedId: number | null;
  onPick: (id: number) => void;
  onClose: () => void;
}

interface EmblemRow {
  key: string;
  /** Stands above the first row of its shelf. */
  title: string;
  emblems: Emblem[];
}

function emblemRows(shelves: readonly EmblemShelf[], across: number): EmblemRow[] {
  return shelves.flatMap(({ id, title, emblems }) =>
    chunkRows(emblems, across).map((row, place) => ({
      key: `${id}|${place}`,
      title: place === 0 ? title : '',
      emblems: row,
    })),
  );
}

/** All pictures that a viewer can have. */
export function EmblemPage({ selectedId, onPick, onClose }: EmblemPageProps) {
  const { spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { width } = useWindowDimensions();
  const { data, isLoading } = useEmblemShelves();
  const across = loungeTilesPerRow(width, spacing(SIDE), spacing(GAP), EMBLEM_SIZES.loungePicker + RING_ROOM);
  const { rows, preferred } = useMemo(() => {
    const shelves = orderedShelves(data);
    return { rows: emblemRows(shelves, across), preferred: preferredEmblemId(selectedId, shelfEmblems(shelves)) };
  }, [data, across, selectedId]);
  useMenuKey(true, onClose);
  // Only a tile that is drawn can take focus.
  const first = rows.findIndex(({ emblems }) => emblems.some(({ id }) => id === preferred));
  return (
    <Page edges={NO_EDGES}>
      <StyledText variant="title" tKey={EDITOR_COPY.emblem} style={styles.title} />
      {isLoading ? (
        <LoungeLoading />
      ) : (
        <FlatList
          data={rows}
          keyExtractor={({ key }) => key}
          initialNumToRender={first + ROWS_BELOW}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.rows}
          ListEmptyComponent={<StyledText muted tKey={EDITOR_COPY.noEmblems} style={styles.none} />}
          renderItem={({ item }) => (
            <>
              {item.title ? (
                <StyledText variant="overline" style={styles.shelf}>
                  {item.title}
                </StyledText>
              ) : null}
              <View style={styles.row}>
                {item.emblems.map(({ id, url }) => (
                  <EmblemTile
                    key={id}
                    variant="picker"
                    url={url}
                    picked={id === selectedId}
                    hasTVPreferredFocus={id === preferred}
                    onPress={() => onPick(id)}
                  />
                ))}
              </View>
            </>
          )}
        />
      )}
    </Page>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    title: { marginTop: spacing(12), marginBottom: spacing(4), textAlign: 'center' },
    rows: { paddingHorizontal: spacing(SIDE - GAP), paddingBottom: spacing(10) },
    none: { marginTop: spacing(10), textAlign: 'center' },
    shelf: { marginTop: spacing(5), marginLeft: spacing(GAP) },
    row: { flexDirection: 'row' },
  });
}
