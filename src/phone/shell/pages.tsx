import { memo, Suspense, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Spinner, usePalette } from '@/kit';
import { FrontScope } from '@/lounge/focus/cover-scope';
import { Bound } from '@/shell/late-page';
import type { PhoneHost } from './host.types';
import { layerPage } from './layers';
import type { PageLayer, PhoneLayer, PhoneTab } from './layers.types';
import { layerKey } from './stack';
import { TABS, tabKeys } from './tabs';
import { useWarmPages } from './warm-pages';

const TabSlot = memo(function TabSlot({ name, host, active }: { name: PhoneTab; host: PhoneHost; active: boolean }) {
  const { page } = TABS[name];
  return page ? (
    <Suspense fallback={<Spinner />}>
      <Bound to={page} given={host} active={active} />
    </Suspense>
  ) : null;
});

const LayerSlot = memo(function LayerSlot({ layer, host }: { layer: PageLayer; host: PhoneHost }) {
  const page = layerPage(layer);
  const given = useMemo(() => ({ layer, host }), [layer, host]);
  return page ? (
    <Suspense fallback={<Spinner />}>
      <Bound to={page} given={given} />
    </Suspense>
  ) : null;
});

/** The tabs, each of which is drawn when it is first shown and then stays as it was left. */
export const Tabs = memo(function Tabs({ host, tab, front }: { host: PhoneHost; tab: PhoneTab; front: boolean }) {
  useWarmPages();
  const visited = useRef(new Set<PhoneTab>());
  visited.current.add(tab);
  return tabKeys()
    .filter((key) => visited.current.has(key))
    .map((key) => (
      <View key={key} style={[styles.fill, key !== tab && styles.away]}>
        <FrontScope front={front && key === tab}>
          <TabSlot name={key} host={host} active={front && key === tab} />
        </FrontScope>
      </View>
    ));
});

/** The pages above the tabs. One that is covered keeps its place in its lists, and does nothing. */
export function Layers({ host, layers }: { host: PhoneHost; layers: readonly PhoneLayer[] }) {
  const { colors } = usePalette();
  const keys = layers.map((layer, index) => `${index}/${layerKey(layer)}`);
  return layers.map((layer, index) => {
    if (layer.name === 'projector') return null;
    const front = index === layers.length - 1;
    return (
      <View key={keys[index]} style={[styles.fill, { backgroundColor: colors.background }, !front && styles.away]}>
        <FrontScope front={front}>
          <LayerSlot layer={layer} host={host} />
        </FrontScope>
      </View>
    );
  });
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  away: { display: 'none' },
});
