import { LAYERS } from './layers';
import { SHELVES, TABS } from './tabs';
import { warmPlayer } from './warm-player';

/** Whichever page comes next, a tap is answered at once, and none fails because the line has gone before its file came. */
export function warmPages(): void {
  for (const { page } of Object.values(TABS)) page.page.warm();
  for (const shelf of SHELVES) shelf.warm();
  for (const { page } of Object.values(LAYERS)) page.warm();
  warmPlayer();
}
