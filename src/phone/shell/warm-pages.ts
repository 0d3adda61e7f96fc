import { LAYERS } from './layers';
import { TABS } from './tabs';
import { warmPlayer } from './warm-player';

export function warmPages(): void {
  for (const { page } of Object.values(TABS)) page.page.warm();
  LAYERS.reel.page.warm();
  LAYERS.saga.page.warm();
  LAYERS['sport-board'].page.warm();
  // Needed most when there is no line to load it by.
  LAYERS.stashes.page.warm();
  warmPlayer();
}
