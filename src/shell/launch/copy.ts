export const LAUNCH_COPY = {
  slow: 'qfjpeczf',
  stuckTitle: 'q4s9kddd',
  stuckBody: 'qw1qq049',
  refusedTitle: 'qjc3bpns',
  refusedBody: 'qfqv3wq4',
  signedOutBody: 'qw8rn5tb',
  wrongPasswordBody: 'qr5kkmyr',
  retry: 'qeco3vup',
  signInAgain: 'q3oxu0jl',
  signOut: 'qkjv0fma',
  deleteAccount: 'qizax20h',
  deleteFailed: 'qcnpgsr4',
} as const;
