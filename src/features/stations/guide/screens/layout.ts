/** Rows and ruler grow with the viewer's size of listings; widths and the time axis don't. */
export const GUIDE_ROW_H = 84;
export const GUIDE_RULER_H = 40;
export const GUIDE_STATION_COL_W = 220;
export const GUIDE_LOGO = 44;
/** Room for the section's tabs. */
export const GUIDE_TOP_CLEARANCE = 92;
export const GUIDE_MIN_CELL_W = 2;
/** Until the guide has been measured. */
export const GUIDE_FALLBACK_VIEWPORT_W = 1920;
