export const LANGUAGE_COPY = { deviceDefault: 'qc2w27t4' } as const;

/** The texts for faults. */
export const FAULT_COPY = {
  general: 'qaq0i4dn',
  timedOut: 'qdtcaxsb',
  badRequest: 'qejhcqbt',
  denied: 'qsdswvwr',
  overdue: 'q2wklcn1',
  forbidden: 'q5tjmfr5',
  notFound: 'qculbrhy',
  tooMany: 'q8x7yngc',
  server: 'qcnpgsr4',
  notSettled: 'q99xng0w',
  unreadable: 'qe1hmr46',
  noConnection: 'q6jnkowr',
} as const;
