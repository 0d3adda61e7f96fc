export const DIALOG_COPY = { cancel: 'q6mclsnh', close: 'qepxe1hu', ok: 'qeqfspvp' } as const;

export const PAGE_COPY = {
  loading: 'qhfqd4s5',
  retry: 'qeco3vup',
  back: 'qdeqd43k',
  faultTitle: 'qhlhm2xz',
  faultBody: 'qehcud8o',
  offlineTitle: 'qtxd7sxc',
  offlineBody: 'qhyyb8oe',
  backOnline: 'q2mvn44c',
} as const;
