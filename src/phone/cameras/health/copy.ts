export const HEALTH_PAGE_COPY = {
  title: 'q392zpoz',
  empty: 'qj5u2pe5',
  note: 'q2a5ba52',
  lastSeen: 'qbg4fnwn',
} as const;
