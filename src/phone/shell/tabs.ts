import { reelsGridRoute } from '@/features/reels/title-routes';
import type { IconName } from '@/kit';
import { RAIL_COPY } from '@/shell/copy';
import { type BoundPage, bind } from '@/shell/late-page';
import { TAB_COPY } from './copy';
import type { PhoneHost, TabState } from './host.types';
import type { PhoneTab } from './layers.types';

export interface TabRow {
  icon: IconName;
  /** A text key. */
  label: string;
  /** Null while the tab is still to come. */
  page: BoundPage<PhoneHost, TabState> | null;
}

/** In the order of the bar. A row imports nothing that draws. */
export const TABS: Readonly<Record<PhoneTab, TabRow>> = {
  hub: {
    icon: 'home',
    label: RAIL_COPY.hub,
    page: bind(
      () => import('@/phone/streaming/hub/hub-tab'),
      ({ openCard, land }) => ({ onOpen: openCard, onGlimpses: () => land('glimpses') }),
    ),
  },
  stations: { icon: 'display', label: RAIL_COPY.stations, page: null },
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
      }),
    ),
  },
  glimpses: { icon: 'sparkles', label: RAIL_COPY.glimpses, page: null },
  pins: {
    icon: 'star',
    label: RAIL_COPY.pins,
    page: bind(
      () => import('@/phone/streaming/hub/pins-tab'),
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
        onViewers: (start) => host.push({ name: 'viewers', start }),
      }),
    ),
  },
};

export const tabKeys = (): PhoneTab[] => (Object.keys(TABS) as PhoneTab[]).filter((key) => TABS[key].page !== null);
