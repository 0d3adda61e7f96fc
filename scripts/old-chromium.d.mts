/** The oldest browser that a television may have; undefined before `npm test` has fetched it, and where it can't start. */
export function findOldChromium(): string | undefined;
