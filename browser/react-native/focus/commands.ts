import { land, openWindows } from './holder';
import { Guide, records, resolve, type Target } from './records';

/*
 * On a television every native view takes these commands; here every element does, so that plain views need no wrapper.
 */

declare global {
  interface HTMLElement {
    requestTVFocus(): void;
    setDestinations(destinations: readonly Target[]): void;
  }
}

export function addCommands(): void {
  HTMLElement.prototype.requestTVFocus = function requestTVFocus() {
    for (const window of openWindows) {
      const item = resolve(this, window);
      if (item) {
        land(item);
        return;
      }
    }
  };

  HTMLElement.prototype.setDestinations = function setDestinations(destinations) {
    const record = records.get(this);
    if (!record) return;
    record.destinations = destinations;
    if (record instanceof Guide) return;
    // An element that only sends focus on can't keep it.
    if (record.place?.window.holder === record) land(record);
  };
}
