/** As many screens of a list are drawn, the one in sight in their middle. */
export const LIST_WINDOW = 7;
