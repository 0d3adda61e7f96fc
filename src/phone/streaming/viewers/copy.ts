/** What the phone says beside the texts that both layouts share. */
export const PHONE_VIEWER_COPY = {
  add: 'qhapn70r',
  kind: 'qiwsy2f4',
  cancel: 'q6mclsnh',
  close: 'qepxe1hu',
} as const;
