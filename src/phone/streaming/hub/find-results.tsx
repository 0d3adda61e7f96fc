import { memo, useCallback, useMemo } from 'react';
import { FlatList, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { FindHit } from '@/features/hub/find-records';
import { FIND_KIND_LABEL } from '@/features/hub/search/copy';
import type { FindFilters } from '@/features/hub/search/filters';
import { CHIP_KIND, type FindChip, isPagedGroup } from '@/features/hub/search/groups';
import { type FindShelf, findShelves } from '@/features/hub/search/shelves';
import { useFindAll, useFindKind } from '@/features/hub/search/state';
import { useTexts } from '@/foundation';
import { type Palette, Spinner, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { RAIL_MORE_CELL, SHELF_CARD } from '@/phone/kit/reels-copy';
import { findFace } from './find-faces';
import { FindGrid, FindNothing, FindRetry, hitKey, useFoundStationMenu } from './find-pieces';
import { FindTile } from './hub-tiles';

export interface FindResultsProps {
  query: string;
  chip: FindChip;
  filters: FindFilters;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    rail: { paddingTop: spacing(4) },
    title: { marginHorizontal: spacing(4), marginBottom: spacing(3) },
    cards: { gap: spacing(2), paddingHorizontal: spacing(4) },
    more: { width: RAIL_MORE_CELL, height: SHELF_CARD.height, alignItems: 'center', justifyContent: 'center' },
  });
}

/** What a search of everything found: rails of all kinds, or a grid of the chosen one. */
export function FindResults({ query, chip, filters }: FindResultsProps) {
  const { spacing } = usePalette();
  const { bottom } = useSafeAreaInsets();
  const { menu, openMenu } = useFoundStationMenu();
  const all = useFindAll(query, filters, chip === 'all');
  const one = useFindKind(chip === 'all' ? 'reel' : CHIP_KIND[chip], query, filters, chip !== 'all');
  const { groups, isShowingMore, showMore } = all;
  const rails = useMemo(() => findShelves(groups, query, filters, 'all'), [groups, query, filters]);
  const { isLoading, isError, retry } = chip === 'all' ? all : one;
  const face = findFace({ chip, isLoading, isError, rails, hits: one.hits });
  const bottomRoom = bottom + spacing(6);
  return (
    <>
      {face === 'loading' && <Spinner />}
      {face === 'error' && <FindRetry onRetry={retry} />}
      {face === 'none' && <FindNothing query={query} />}
      {face === 'grid' && <FindGrid hits={one.hits ?? []} onStationMenu={openMenu} bottomRoom={bottomRoom} />}
      {face === 'rails' && (
        <ScrollView
          contentContainerStyle={{ paddingBottom: bottomRoom }}
          showsVerticalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
        >
          {rails.map((rail) => (
            <FindRail
              key={rail.key}
              rail={rail}
              onStationMenu={openMenu}
              onEnd={isPagedGroup(rail.key) ? showMore : undefined}
              loadingMore={isPagedGroup(rail.key) && isShowingMore}
            />
          ))}
        </ScrollView>
      )}
      {menu}
    </>
  );
}

interface FindRailProps {
  rail: FindShelf;
  onStationMenu: (hit: FindHit) => void;
  onEnd?: () => void;
  loadingMore: boolean;
}

const FindRail = memo(function FindRail({ rail, onStationMenu, onEnd, loadingMore }: FindRailProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const drawHit = useCallback(
    ({ item }: { item: FindHit }) => <FindTile hit={item} onStationMenu={onStationMenu} {...SHELF_CARD} />,
    [onStationMenu],
  );
  return (
    <View style={styles.rail}>
      <StyledText variant="heading" accessibilityRole="header" style={styles.title}>
        {t(FIND_KIND_LABEL[CHIP_KIND[rail.key]])}
      </StyledText>
      <FlatList
        horizontal
        data={rail.hits}
        keyExtractor={hitKey}
        renderItem={drawHit}
        contentContainerStyle={styles.cards}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        onEndReached={onEnd}
        onEndReachedThreshold={0.5}
        ListFooterComponent={
          loadingMore ? (
            <View style={styles.more}>
              <Spinner size="small" fill={false} />
            </View>
          ) : null
        }
      />
    </View>
  );
});
