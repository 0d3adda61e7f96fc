import { fixtureRoute } from '@/features/fixtures/routes';
import { type HubRouteMakers, hubTap, type PressedCard } from '@/features/hub/opening';
import { reelRoute, sagaRoute } from '@/features/reels/title-routes';
import { stationPlayRoute } from '@/features/stations/showings';

const CARD_ROUTES: HubRouteMakers = {
  reel: reelRoute,
  saga: sagaRoute,
  fixture: fixtureRoute,
  station: ({ id, title, dialIds }) => stationPlayRoute({ id, name: title }, dialIds),
};

/** Where a pressed card of any kind leads. */
export const cardRoute = (card: PressedCard) => hubTap(card, CARD_ROUTES);
