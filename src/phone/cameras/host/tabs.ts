import { SIGHT_COPY } from '@/cameras/copy';
import { device } from '@/device';
import { openOutside } from '@/phone/kit/open-outside';
import type { TabRow } from '@/phone/shell/host.types';
import { bind } from '@/shell/late-page';
import { PHONE_SIGHT_COPY } from '../copy';
import type { SightHost, SightTab } from './host.types';

/** In the order of the bar. A row imports nothing that draws. */
export const SIGHT_TABS: Readonly<Record<SightTab, TabRow<SightHost>>> = {
  rooms: {
    icon: 'cctv',
    label: PHONE_SIGHT_COPY.rooms,
    page: bind(
      () => import('../rooms-tab'),
      ({ push }) => ({
        onOpen: ({ id }) => push({ name: 'sight', sightId: id }),
        onConfigure: ({ id }) => push({ name: 'sight-prefs', sightId: id }),
        onCreate: () => push({ name: 'new-sight' }),
      }),
    ),
  },
  clips: {
    icon: 'clips',
    label: PHONE_SIGHT_COPY.clips,
    page: bind(
      () => import('../clips/timeline-tab'),
      ({ push }) => ({ onPlay: (recording) => push({ name: 'clip', recording }) }),
    ),
  },
  prefs: {
    icon: 'gear',
    label: SIGHT_COPY.settings,
    page: bind(
      () => import('../prefs/prefs-tab'),
      ({ push, member: { homepageUrl, ...member } }) => ({
        ...member,
        onSendToLounge: () => push({ name: 'send-to-lounge' }),
        onSnapshots: device().files ? () => push({ name: 'snapshots' }) : undefined,
        onHealth: () => push({ name: 'health' }),
        ...(homepageUrl && {
          onOpenHomepage: () => openOutside(homepageUrl),
          homepageLabel: homepageUrl.replace(/^https?:\/\/|\/+$/gi, ''),
        }),
      }),
    ),
  },
};
