import type { ViewabilityConfig, ViewToken } from 'react-native';
import type { Range, View } from './drawn-range';
import type { Places } from './places';

/** The cells of which enough is in view, by the rule that the list was given. */
export function viewableCells(places: Places, among: Range, view: View, rule: ViewabilityConfig): number[] {
  const { viewAreaCoveragePercentThreshold: ofView, itemVisiblePercentThreshold: ofCell = 0 } = rule;
  const found: number[] = [];
  for (let index = among.first; index < among.end; index++) {
    const start = places.startOf(index);
    const end = places.startOf(index + 1);
    const seen = Math.min(end, view.offset + view.length) - Math.max(start, view.offset);
    if (seen <= 0) continue;
    const whole = seen >= end - start;
    const percent = (100 * seen) / (ofView === undefined ? end - start : view.length);
    if (whole || percent >= (ofView ?? ofCell)) found.push(index);
  }
  return found;
}

export interface ViewabilityReport {
  viewableItems: ViewToken[];
  changed: ViewToken[];
}

/** Tells a listener which cells came into view and which left it. */
export class ViewabilityWatch {
  readonly rule: ViewabilityConfig;
  #seen = new Map<string, ViewToken>();
  #timer: ReturnType<typeof setTimeout> | undefined;
  #interacted = false;

  constructor(rule: ViewabilityConfig) {
    this.rule = rule;
  }

  interacted(): void {
    this.#interacted = true;
  }

  /** Reads the cells in view now, or once they have stayed for the time that the rule asks. */
  look(read: (rule: ViewabilityConfig) => ViewToken[], tell: (report: ViewabilityReport) => void): void {
    if (this.rule.waitForInteraction && !this.#interacted) return;
    const report = () => this.#report(read(this.rule), tell);
    clearTimeout(this.#timer);
    if (this.rule.minimumViewTime) this.#timer = setTimeout(report, this.rule.minimumViewTime);
    else report();
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  #report(viewableItems: ViewToken[], tell: (report: ViewabilityReport) => void): void {
    const now = new Map(viewableItems.map((token) => [token.key, token]));
    const changed = viewableItems.filter(({ key }) => !this.#seen.has(key));
    for (const [key, token] of this.#seen) if (!now.has(key)) changed.push({ ...token, isViewable: false });
    this.#seen = now;
    if (changed.length > 0) tell({ viewableItems, changed });
  }
}
