export const RATING_COPY = { close: 'qepxe1hu' } as const;
