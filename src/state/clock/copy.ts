export const DAY_HALF_COPY = { am: 'qaf9jn9b', pm: 'q3k7btuz' } as const;

/** The offered zones, with their labels. */
export const TIME_ZONES = [
  { value: 'GMT-12:00', labelKey: 'q58gx6wb' },
  { value: 'GMT-11:00', labelKey: 'qb9p8tt6' },
  { value: 'GMT-10:00', labelKey: 'q2ohjvlr' },
  { value: 'GMT-9:00', labelKey: 'qho102xc' },
  { value: 'GMT-8:00', labelKey: 'q7a0pwqx' },
  { value: 'GMT-7:00', labelKey: 'qiehq4fs' },
  { value: 'GMT-6:00', labelKey: 'q6yd6ie2' },
  { value: 'GMT-5:00', labelKey: 'qcq84e6b' },
  { value: 'GMT-4:00', labelKey: 'qciohlnu' },
  { value: 'GMT-3:00', labelKey: 'q58lnrf6' },
  { value: 'GMT-2:00', labelKey: 'qc16eok4' },
  { value: 'GMT-1:00', labelKey: 'qbtixqr0' },
  { value: 'GMT+0:00', labelKey: 'q5zyrabi' },
  { value: 'GMT+1:00', labelKey: 'qe2x9qfc' },
  { value: 'GMT+2:00', labelKey: 'qdazxenr' },
  { value: 'GMT+3:00', labelKey: 'q73cq1ot' },
  { value: 'GMT+4:00', labelKey: 'qgvp7vb8' },
  { value: 'GMT+5:30', labelKey: 'q75pgs9j' },
  { value: 'GMT+8:00', labelKey: 'qf68anan' },
  { value: 'GMT+9:00', labelKey: 'q8o0w9kk' },
  { value: 'GMT+10:00', labelKey: 'q8acgjt1' },
] as const;

/** The offered sizes of the listings' text, with their labels. */
export const LISTINGS_TEXT_SIZES = [
  { value: 14, labelKey: 'q5r8uq05' },
  { value: 18, labelKey: 'qcvcszy3' },
  { value: 24, labelKey: 'qdis4exx' },
] as const;
