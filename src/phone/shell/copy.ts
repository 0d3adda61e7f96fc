/** Shorter than the television's: six of them share the width of a phone. */
export const TAB_COPY = { reels: 'qt4c8bar', pins: 'qc3pw7sn' } as const;
