import { land, openWindows } from './holder';
import { resolve } from './records';

/* On a television every view has this method; here every element does, so that plain views need no wrapper. */

declare global {
  interface HTMLElement {
    requestTVFocus(): void;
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
}
