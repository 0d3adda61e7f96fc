/** Signing in; what the form of both layouts says stands with that form. */
export const PHONE_SIGNIN_COPY = {
  overline: 'qi0xsai0',
  linkRuns: 'q4moqga2',
  linkExpired: 'qfnjqudm',
  linkOffline: 'q6jnkowr',
  /** Takes `name`. */
  linkAsks: 'q7vdh2ns',
  linkWarns: 'qm4xk9te',
  joinLead: 'q74tgwz1',
  join: 'qeomh8hn',
} as const;

/** Handing this phone's sign-in to a television. */
export const LOUNGE_COPY = {
  title: 'qcmqjeug',
  about: 'qd4o0zsp',
  back: 'q85mrvwc',
  openScreen: 'qdhlez0a',
  scanStep: 'qf1ymif3',
  scan: 'qdkc9o4l',
  codeOrScan: 'q33u2eit',
  codeOnly: 'q9ybkhq2',
  code: 'q5cw9fiz',
  pair: 'qd5ty25n',
  signedOut: 'q8o1o3c6',
  running: 'qeo5g8p2',
  done: 'qd9up6kl',
  doneAbout: 'qiuj3aop',
} as const;
