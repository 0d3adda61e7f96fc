/** The start of a recording. */
export const CLIP_TIME_FORMAT = { hour: '2-digit', minute: '2-digit' } as const;
