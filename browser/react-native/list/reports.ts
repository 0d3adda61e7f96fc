import type { NativeScrollEvent, NativeSyntheticEvent, ViewToken, VirtualizedListProps } from 'react-native';
import type { Range, View } from './drawn-range';
import type { Places } from './places';
import { type ViewabilityReport, ViewabilityWatch, viewableCells } from './viewability';

const END_THRESHOLD = 2;

interface Watched {
  watch: ViewabilityWatch;
  tell: ((report: ViewabilityReport) => void) | null;
}

/** The list as it stands when it is reported on. */
export interface Standing {
  count: number;
  drawn: Range;
  view: View;
  places: Places;
  box: HTMLElement;
  content: HTMLElement;
  tokenOf(index: number): ViewToken;
}

/** Tells the list's owner how far it was scrolled, what is in view, and when the end comes near. */
export class Reports {
  readonly #watched: Watched[];
  #scrolled = { offset: 0, at: 0 };
  /** How many items there were when the end was reported. */
  #endCount = -1;

  /** For visibility the rules and listeners of the first draw count, and later ones are ignored, as on the device. */
  constructor(props: VirtualizedListProps<unknown>) {
    const { onViewableItemsChanged, viewabilityConfig, viewabilityConfigCallbackPairs } = props;
    const pairs = [...(viewabilityConfigCallbackPairs ?? [])];
    if (onViewableItemsChanged) pairs.push({ viewabilityConfig: viewabilityConfig ?? {}, onViewableItemsChanged });
    this.#watched = pairs.map((pair) => ({
      watch: new ViewabilityWatch(pair.viewabilityConfig),
      tell: pair.onViewableItemsChanged,
    }));
  }

  interacted(): void {
    for (const { watch } of this.#watched) watch.interacted();
  }

  stop(): void {
    for (const { watch } of this.#watched) watch.stop();
  }

  tellViewable({ drawn, view, places, tokenOf }: Standing): void {
    for (const { watch, tell } of this.#watched) {
      if (tell) watch.look((rule) => viewableCells(places, drawn, view, rule).map(tokenOf), tell);
    }
  }

  tellEnd(props: VirtualizedListProps<unknown>, { count, drawn, view, content }: Standing): void {
    const length = props.horizontal ? content.offsetWidth : content.offsetHeight;
    const distanceFromEnd = length - view.offset - view.length;
    if (distanceFromEnd > (props.onEndReachedThreshold ?? END_THRESHOLD) * view.length) this.#endCount = -1;
    else if (count > 0 && drawn.end === count && count !== this.#endCount) {
      this.#endCount = count;
      props.onEndReached?.({ distanceFromEnd });
    }
  }

  /** Calls `onScroll` and returns 0. If it is too early for that, returns how many milliseconds are left. */
  tellScroll(props: VirtualizedListProps<unknown>, { view, box, content }: Standing): number {
    const { onScroll, scrollEventThrottle = 0, horizontal } = props;
    const { offset } = view;
    if (!onScroll || this.#scrolled.offset === offset) return 0;
    const wait = this.#scrolled.at + scrollEventThrottle - performance.now();
    if (wait > 0) return wait;
    this.#scrolled = { offset, at: performance.now() };
    const sizeOf = ({ offsetWidth, offsetHeight }: HTMLElement) => ({ width: offsetWidth, height: offsetHeight });
    const nativeEvent = {
      contentOffset: { x: horizontal ? offset : 0, y: horizontal ? 0 : offset },
      contentSize: sizeOf(content),
      layoutMeasurement: sizeOf(box),
    };
    onScroll({ nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>);
    return 0;
  }
}
