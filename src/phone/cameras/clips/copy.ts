export const CLIPS_COPY = {
  tab: 'qcgy6ob5',
  offline: 'qi0g73hk',
  reconnect: 'q2jcgwei',
} as const;
