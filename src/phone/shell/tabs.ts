import { sportBoardRoute } from '@/features/fixtures/routes';
import { reelsGridRoute } from '@/features/reels/title-routes';
import { stationRerunsRoute } from '@/features/stations/showings';
import { RAIL_COPY } from '@/shell/copy';
import { glimpseWays } from '@/shell/glimpse-ways';
import { bind, inside, latePage } from '@/shell/late-page';
import { TAB_COPY } from './copy';
import type { PhoneHost, TabRow } from './host.types';
import type { PhoneTab } from './layers.types';

const fixtureShelf = latePage(() => import('@/phone/streaming/fixtures/fixture-shelf'));
const rerunShelf = latePage(() => import('@/phone/streaming/live/rerun-shelf'));
/** Parts of the films' tab that are drawn when they are first shown. */
export const SHELVES = [fixtureShelf, rerunShelf];

/** In the order of the bar. A row imports nothing that draws. */
export const TABS: Readonly<Record<PhoneTab, TabRow<PhoneHost>>> = {
  hub: {
    icon: 'home',
    label: RAIL_COPY.hub,
    page: bind(
      () => import('@/phone/streaming/home/hub-tab'),
      ({ openCard, land, push }) => ({
        onOpen: openCard,
        onGlimpses: () => land('glimpses'),
        onViewers: () => push({ name: 'viewers', start: { page: 'chooser' } }),
      }),
    ),
  },
  stations: {
    icon: 'display',
    label: RAIL_COPY.stations,
    page: bind(
      () => import('@/phone/streaming/live/live-tab'),
      (host) => ({
        playStation: host.play,
        onPlay: host.play,
        openSport: (sport) => host.push(sportBoardRoute(sport)),
        openListings: ({ id, name, logo }) => host.push({ name: 'listings', station: { id, name, logo } }),
        onOpen: host.openCard,
      }),
    ),
  },
  reels: {
    icon: 'film',
    label: TAB_COPY.reels,
    page: bind(
      () => import('@/phone/streaming/reels/reels-tab'),
      (host) => ({
        openReel: (id) => host.openDetail('reel', id),
        openSaga: (id) => host.openDetail('saga', id),
        openGrid: (kind, categoryId) => host.push(reelsGridRoute(kind, categoryId)),
        onOpen: host.openCard,
        onStashes: () => host.push({ name: 'stashes' }),
        fixtures: inside(fixtureShelf, { onPlay: host.play })({}),
        reruns: inside(rerunShelf, { openStation: (station) => host.push(stationRerunsRoute(station)) })({}),
      }),
    ),
  },
  glimpses: {
    icon: 'sparkles',
    label: RAIL_COPY.glimpses,
    page: bind(() => import('@/phone/streaming/glimpses/glimpses-tab'), glimpseWays, 'picture'),
  },
  pins: {
    icon: 'star',
    label: TAB_COPY.pins,
    page: bind(
      () => import('@/phone/streaming/pins/pins-tab'),
      ({ openCard }) => ({ onOpen: openCard }),
    ),
  },
  prefs: {
    icon: 'gear',
    label: RAIL_COPY.prefs,
    page: bind(
      () => import('@/phone/streaming/settings/prefs-tab'),
      (host) => ({
        onSignout: host.signOut,
        onDevices: () => host.push({ name: 'seats' }),
        onRecruit: () => host.push({ name: 'recruit' }),
        onStashes: () => host.push({ name: 'stashes' }),
        onSendToLounge: () => host.push({ name: 'send-to-lounge' }),
        onViewers: (start) => host.push({ name: 'viewers', start }),
      }),
    ),
  },
};

/** Where the host starts, and where "back" leads once no page is open. */
export const START_TAB: PhoneTab = 'hub';
