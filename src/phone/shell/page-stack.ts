import { useLayoutEffect, useState } from 'react';
import { BackHandler } from 'react-native';
import { useLatest } from '@/foundation';
import { dropLayer, type LayerStack, type NamedLayer } from './stack';

interface StackWays<Tab, Layer extends NamedLayer> {
  /** Changes the pages above the tabs. */
  change: (step: (stack: LayerStack<Layer>) => LayerStack<Layer>) => void;
  /** Closes the page on top. */
  leave: () => void;
  /** Shows a tab and closes the pages above it. */
  land: (tab: Tab) => void;
}

/** The tabs, the pages above them, and the back key: down the pages, then to the first tab, then out. */
export function usePageStack<Tab, Layer extends NamedLayer>(home: Tab) {
  const [tab, setTab] = useState(home);
  const [layers, setLayers] = useState<LayerStack<Layer>>([]);
  const latest = useLatest({ tab, layers });
  const [ways] = useState(
    (): StackWays<Tab, Layer> => ({
      change: setLayers,
      leave: () => {
        // A player may close twice: at its end, and by a touch at the same moment.
        const top = latest.current.layers.at(-1);
        setLayers((stack) => dropLayer(stack, top));
      },
      land: (next) => {
        setLayers([]);
        setTab(next);
      },
    }),
  );

  // Before any page registers, so that each of them is asked first.
  useLayoutEffect(() => {
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      if (latest.current.layers.length > 0) ways.leave();
      else if (latest.current.tab !== home) setTab(home);
      else return false;
      return true;
    });
    return () => listener.remove();
  }, [ways, latest, home]);

  return { tab, layers, ways };
}
