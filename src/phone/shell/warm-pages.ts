import { LAYERS } from './layers';
import { TABS, tabKeys } from './tabs';
import { warmPlayer } from './warm-player';

export function warmPages(): void {
  for (const key of tabKeys()) TABS[key].page?.page.warm();
  LAYERS.reel?.page.warm();
  LAYERS.saga?.page.warm();
  LAYERS['sport-board']?.page.warm();
  warmPlayer();
}
