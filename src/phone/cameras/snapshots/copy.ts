export const SNAPSHOT_COPY = {
  take: 'qajxdclr',
  busy: 'q3e47n2a',
  saved: 'qcbdag4e',
  failed: 'qh2hsajb',
  title: 'qgltpd59',
  all: 'q77bi87y',
  empty: 'qi293icu',
  share: 'qie40ows',
  shareFailed: 'qg2mhmyb',
  deleteTitle: 'qawngd7w',
  deleteMessage: 'q7wzx4nu',
} as const;
