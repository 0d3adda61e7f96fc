import type { JoinFault } from '@/cameras/member-book';

export const JOIN_COPY = {
  create: 'qeomh8hn',
  title: 'qcv5p40w',
  about: 'qisb0dpp',
  username: 'qebhzydt',
  email: 'qbcy2fvk',
  password: 'qigil5o6',
  signIn: 'qgvdyri5',
} as const;

/** The one for the password takes `count`. */
export const JOIN_FAULT_COPY: Readonly<Record<JoinFault, string>> = {
  username: 'qn1uw3m9',
  email: 'q2j82x6e',
  password: 'qez6vkp1',
  known: 'qiii4vdu',
  taken: 'qpnxun60',
  'missing-field': 'qhho1rb2',
  unavailable: 'q39wildg',
};
