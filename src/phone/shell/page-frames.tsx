import { memo, type ReactNode, Suspense, useDeferredValue, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { FaultPage, FrontScope, Spinner, usePalette } from '@/kit';
import { Bound } from '@/shell/bound';
import type { BoundPage } from '@/shell/late-page';
import { PageBoundary } from '@/shell/page-boundary';
import { BottomTabBar } from '../kit/bottom-tab-bar';
import type { TabRow, TabState } from './host.types';
import { type LayerStack, layerKey, type NamedLayer } from './stack';

interface TabSlotProps<Host> {
  page: BoundPage<Host, TabState>;
  host: Host;
  active: boolean;
}

function TabPage<Host>({ page, host, active }: TabSlotProps<Host>): ReactNode {
  return (
    <PageBoundary>
      <Suspense fallback={<Spinner />}>
        <Bound to={page} given={host} active={active} />
      </Suspense>
    </PageBoundary>
  );
}

const TabSlot = memo(TabPage) as typeof TabPage;

interface TabFramesProps<Tab extends string, Host> {
  /** In the order of the bar. */
  tabs: Readonly<Record<Tab, TabRow<Host>>>;
  host: Host;
  tab: Tab;
  /** No page lies above the tabs. */
  front: boolean;
}

/**
 * The tabs, each of which is drawn when it is first shown and then stays as it was left. The bar answers a tap first, the
 * page follows.
 */
export function TabFrames<Tab extends string, Host>({
  tabs,
  host,
  tab: pressed,
  front,
}: TabFramesProps<Tab, Host>): ReactNode {
  const tab = useDeferredValue(pressed);
  const visited = useRef(new Set<Tab>());
  visited.current.add(tab);
  return (Object.keys(tabs) as Tab[]).map((key) => {
    if (!visited.current.has(key)) return null;
    const active = front && key === tab;
    return (
      <View key={key} style={[styles.fill, key !== tab && styles.away]}>
        <FrontScope front={active}>
          <TabSlot page={tabs[key].page} host={host} active={active} />
        </FrontScope>
      </View>
    );
  });
}

interface TabBarProps<Tab extends string, Host> extends Pick<TabFramesProps<Tab, Host>, 'tabs' | 'tab'> {
  onSelect: (tab: Tab) => void;
}

export function TabBar<Tab extends string, Host>({ tabs, tab, onSelect }: TabBarProps<Tab, Host>) {
  const t = useTexts();
  const keys = Object.keys(tabs) as Tab[];
  return (
    <BottomTabBar
      items={keys.map((key) => ({ key, icon: tabs[key].icon, label: t(tabs[key].label) }))}
      activeKey={tab}
      onSelect={onSelect}
    />
  );
}

interface Leavable {
  /** Closes the page on top. */
  leave: () => void;
}

interface LayerSlotProps<Layer, Host> {
  page: BoundPage<{ layer: Layer; host: Host }, object>;
  layer: Layer;
  host: Host;
}

function LayerPage<Layer, Host extends Leavable>({ page, layer, host }: LayerSlotProps<Layer, Host>): ReactNode {
  const given = useMemo(() => ({ layer, host }), [layer, host]);
  return (
    <PageBoundary drawFallen={(retry) => <FaultPage onRetry={retry} onBack={host.leave} />}>
      <Suspense fallback={<Spinner />}>
        <Bound to={page} given={given} />
      </Suspense>
    </PageBoundary>
  );
}

const LayerSlot = memo(LayerPage) as typeof LayerPage;

interface LayerFramesProps<Layer extends NamedLayer, Host extends Leavable> {
  layers: LayerStack<Layer>;
  host: Host;
  /** Null for what isn't drawn here. */
  pageOf: (layer: Layer) => BoundPage<{ layer: Layer; host: Host }, object> | null;
}

/** The pages above the tabs. One that is covered keeps its place in its lists, and does nothing. */
export function LayerFrames<Layer extends NamedLayer, Host extends Leavable>({
  layers,
  host,
  pageOf,
}: LayerFramesProps<Layer, Host>): ReactNode {
  const { colors } = usePalette();
  const keys = layers.map((layer, index) => `${index}/${layerKey(layer)}`);
  return layers.map((layer, index) => {
    const page = pageOf(layer);
    if (!page) return null;
    const front = index === layers.length - 1;
    return (
      <View key={keys[index]} style={[styles.fill, { backgroundColor: colors.background }, !front && styles.away]}>
        <FrontScope front={front}>
          <LayerSlot page={page} layer={layer} host={host} />
        </FrontScope>
      </View>
    );
  });
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  away: { display: 'none' },
});
