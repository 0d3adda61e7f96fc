import { HOSTS, picture } from './hosts.ts';

export interface Notice {
  id: string;
  [member: string]: unknown;
}

/** Notices that the control address posts; until then an account has none. */
export const NOTICES: Notice[] = [
  {
    id: 'welcome',
    title: 'Welcome to the demo',
    text: 'Everything here is made up: the titles, the people, the pictures and the scores. Nothing leaves this machine.',
    type: 'info',
    image_url: picture('backdrop/f1002.svg'),
    date_from: '2026-01-01',
    date_to: null,
    is_locked: false,
    payload: {
      buttons: [
        { label: 'Show me films', style: 'primary', action: { type: 'route', name: 'films', params: {} } },
        { label: 'Close', style: 'secondary', action: { type: 'dismiss' } },
      ],
    },
  },
  {
    id: 'pocket',
    title: 'A link for your phone',
    text: 'With a real service this code opens its website on your phone.',
    type: 'auth_qr_code',
    image_url: null,
    date_from: null,
    date_to: null,
    is_locked: false,
    payload: {
      link_source: `https://${HOSTS.proxy}/links/notice`,
      buttons: [{ label: 'Close', style: 'secondary', action: { type: 'dismiss' } }],
    },
  },
];
