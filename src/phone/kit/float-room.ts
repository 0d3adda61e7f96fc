export const FLOAT_PILL_HEIGHT = 44;
/** The gap between a floating pill and the last row of the list under it. */
export const FLOAT_GAP = 16;
/** What a list adds below its last row when a pill floats over it. */
export const FLOAT_ROOM = FLOAT_PILL_HEIGHT + FLOAT_GAP;
