/** The form and what goes wrong with a typed sign-in. */
export const SIGNIN_COPY = {
  signIn: 'qhg9b3qz',
  title: 'q4np9c6r',
  about: 'qs95txps',
  username: 'qjgd7ey2',
  password: 'qbhgkze2',
  language: 'q2hie2e4',
  refused: 'qiii7ctl',
  notSettled: 'qegbnx8w',
} as const;

/** Signing in from a phone. */
export const PAIRING_COPY = {
  overline: 'q8cihhqi',
  title: 'qf0wlvzw',
  openApp: 'qhoarz4y',
  enterCode: 'qay522cv',
  wait: 'qiojvdc2',
  or: 'q27o7lwl',
  scan: 'qa5ghp72',
  renew: 'q74uavgu',
  noCode: 'qn4wd8ce',
  expired: 'q8a7tzh4',
  failed: 'qhldms97',
  /** Takes `ttl`. */
  tooManyUntil: 'q6b7kuoo',
  tooMany: 'q9x3t78o',
  tooSlow: 'qdtcaxsb',
  offline: 'q6jnkowr',
} as const;
