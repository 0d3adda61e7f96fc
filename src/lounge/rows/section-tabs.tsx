import { memo, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import type { FocusNode } from '@/kit/cards/tile-focus';
import { Focusable } from '@/kit/controls/focusable';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { TAB_MOVE_COPY } from '../copy';
import { useLoungeFocusTag } from '../focus/entry-hooks';
import { LoungeActionMenu } from '../panels/action-menu';
import {
  activeTabRef,
  joinRefs,
  LoungeSpotContext,
  type LoungeTab,
  sectionTabLook,
  type TabEdges,
  tabEvents,
  tabNeighbours,
} from './section-tab-kit';

const HINT_HIDE_MS = 120;

export interface LoungeSectionTabsProps {
  tabs: readonly LoungeTab[];
  active: string;
  onPick: (key: string) => void;
  focusRef?: (node: FocusNode | null) => void;
  /** The step is -1 or 1; without it tabs stay where they are. */
  onMove?: (key: string, step: -1 | 1) => void;
  leftTarget?: FocusNode | null;
  rightTarget?: FocusNode | null;
  downTarget?: FocusNode | null;
  holdRight?: boolean;
}

/** A section's tabs: linked to what lies around them, and moved by a long press. */
export function LoungeSectionTabs({
  tabs,
  active,
  onPick,
  focusRef,
  onMove,
  leftTarget,
  rightTarget,
  downTarget,
  holdRight = false,
}: LoungeSectionTabsProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const [held, setHeld] = useState<string | null>(null);
  const [hinted, setHinted] = useState(false);
  const hiding = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(hiding.current), []);

  const left = useLoungeFocusTag(leftTarget);
  const right = useLoungeFocusTag(rightTarget);
  const down = useLoungeFocusTag(downTarget);
  const edges = useMemo(() => ({ left, right, down, holdRight }), [left, right, down, holdRight]);

  const movable = onMove !== undefined && tabs.length > 1;
  const hint = useCallback((focused: boolean) => {
    clearTimeout(hiding.current);
    if (focused) setHinted(true);
    else hiding.current = setTimeout(() => setHinted(false), HINT_HIDE_MS);
  }, []);

  const place = tabs.findIndex((tab) => tab.key === held);
  const options = [
    ...(place > 0 ? [{ key: 'left', label: t(TAB_MOVE_COPY.left) }] : []),
    ...(place >= 0 && place < tabs.length - 1 ? [{ key: 'right', label: t(TAB_MOVE_COPY.right) }] : []),
  ];

  return (
    <View style={styles.row}>
      {tabs.map((tab, index) => (
        <SectionTab
          key={tab.key}
          tab={tab}
          index={index}
          count={tabs.length}
          active={tab.key === active}
          edges={edges}
          focusRef={focusRef}
          onPick={onPick}
          onHold={movable ? setHeld : undefined}
          onHint={movable ? hint : undefined}
          styles={styles}
        />
      ))}
      {movable && hinted ? (
        <StyledText variant="caption" muted numberOfLines={1} style={styles.hint}>
          {t(TAB_MOVE_COPY.hint)}
        </StyledText>
      ) : null}
      {movable ? (
        <LoungeActionMenu
          visible={place >= 0 && options.length > 0}
          title={tabs[place]?.label ?? ''}
          options={options}
          onSelect={(key) => {
            setHeld(null);
            if (held !== null) onMove(held, key === 'left' ? -1 : 1);
          }}
          onClose={() => setHeld(null)}
        />
      ) : null}
    </View>
  );
}

const SectionTab = memo(function SectionTab({
  tab,
  index,
  count,
  active,
  edges,
  focusRef,
  onPick,
  onHold,
  onHint,
  styles,
}: {
  tab: LoungeTab;
  index: number;
  count: number;
  active: boolean;
  edges: TabEdges;
  focusRef: ((node: FocusNode | null) => void) | undefined;
  onPick: (key: string) => void;
  onHold: ((key: string) => void) | undefined;
  onHint: ((focused: boolean) => void) | undefined;
  styles: ReturnType<typeof makeStyles>;
}) {
  const { colors } = usePalette();
  const spots = useContext(LoungeSpotContext);
  const [focused, setFocused] = useState(false);
  const [node, setNode] = useState<FocusNode | null>(null);
  const holdsItself = index === count - 1 && edges.holdRight === true;
  const own = useLoungeFocusTag(holdsItself ? node : null);
  const ref = useMemo(
    () => joinRefs(holdsItself ? setNode : null, activeTabRef(active, joinRefs(focusRef, spots?.tabs))),
    [holdsItself, active, focusRef, spots],
  );
  const look = sectionTabLook(active, focused);
  return (
    <Focusable
      ref={ref}
      ring={false}
      {...tabEvents(
        () => onPick(tab.key),
        (next) => {
          setFocused(next);
          onHint?.(next);
        },
        spots?.spot,
      )}
      {...tabNeighbours(index, count, own, edges)}
      onLongPress={onHold ? () => onHold(tab.key) : undefined}
      accessibilityRole="tab"
      accessibilityLabel={tab.label}
      accessibilityState={{ selected: active }}
      style={[styles.tab, { backgroundColor: colors[look.fill] }]}
    >
      <StyledText variant="heading" numberOfLines={1} color={colors[look.ink]}>
        {tab.label}
      </StyledText>
      <View style={[styles.underline, { backgroundColor: colors[look.underline] }]} />
    </Focusable>
  );
});

function makeStyles({ spacing, radius }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center' },
    tab: {
      paddingHorizontal: spacing(4),
      paddingTop: spacing(1.5),
      marginRight: spacing(1),
      borderRadius: radius.snug,
      alignItems: 'stretch',
    },
    underline: { height: 3, marginTop: spacing(1), marginBottom: spacing(0.5) },
    hint: { marginLeft: spacing(4), flexShrink: 1 },
  });
}
