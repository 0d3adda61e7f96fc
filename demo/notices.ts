import { HOSTS, picture, SITE } from './hosts.ts';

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
    date_to: '2099-12-31',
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
  {
    id: 'poll',
    title: 'What shall we show next?',
    text: 'Four short questions. Your answers stay on this machine.',
    type: 'info',
    image_url: null,
    date_from: null,
    date_to: null,
    is_locked: false,
    payload: {
      buttons: [
        {
          label: 'Answer',
          style: 'primary',
          action: {
            type: 'survey',
            questions: [
              { answerType: 'rate', question: 'How do you like the films?', rateScale: { from: 1, to: 5 } },
              {
                answerType: 'single',
                question: 'When do you watch?',
                required: false,
                options: ['In the evening', 'At weekends', 'All day'],
              },
              {
                answerType: 'multi',
                question: 'What would you like more of?',
                required: false,
                options: ['Films', 'Series', 'Sport', 'Documentaries'],
              },
              { answerType: 'freetext', question: 'Anything else?', required: false },
            ],
          },
        },
        { label: 'Not now', style: 'secondary', ack: false, action: { type: 'dismiss' } },
      ],
    },
  },
  {
    id: 'site',
    title: 'Our website',
    text: 'It has nothing on it that this television lacks.',
    type: 'info',
    image_url: null,
    date_from: null,
    date_to: null,
    is_locked: false,
    payload: {
      buttons: [
        { label: 'Open', style: 'primary', action: { type: 'url', url: `https://${SITE}/` } },
        {
          label: 'Watch a channel',
          style: 'secondary',
          action: { type: 'route', name: 'channel', params: { id: 101 } },
        },
        { label: 'Close', style: 'secondary', action: { type: 'dismiss' } },
      ],
    },
  },
];

/** Stays until it is withdrawn, and leads to the settings. */
export const LOCKED_NOTICE: Notice = {
  id: 'locked',
  title: 'Please look at your settings',
  text: 'This notice stays until the service takes it back.',
  type: 'info',
  image_url: null,
  date_from: null,
  date_to: null,
  is_locked: true,
  payload: {
    buttons: [{ label: 'Settings', style: 'primary', action: { type: 'route', name: 'settings', params: {} } }],
  },
};
