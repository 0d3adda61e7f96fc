export const SNAG_COPY = {
  open: 'qihmh7ys',
  note: 'q4pma08o',
  send: 'q1ns69gl',
  reportId: 'q5hylqij',
  back: 'qdeqd43k',
  close: 'qepxe1hu',
  retry: 'qhp6k781',
  done: 'q1whujtq',
  autoTesting: 'qf1hwrlg',
  autoSending: 'qfxt3mzt',
} as const;
