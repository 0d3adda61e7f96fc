const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec'];
const WORDED = /^\s*(?:([a-z]{3,9})\.?\s+([0-3]?\d)|([0-3]?\d)\s+([a-z]{3,9})\.?),?\s+(\d{4})\s*$/i;

/** The day of "Dec 23, 2026" or "23 December 2026" in milliseconds; not a number for anything else. */
export function wordedDate(text: string): number {
  const [, monthFirst, dayAfter, dayFirst, monthAfter, year] = WORDED.exec(text) ?? [];
  const month = MONTHS.indexOf((monthFirst ?? monthAfter ?? '').slice(0, 3).toLowerCase());
  return month < 0 ? Number.NaN : new Date(Number(year), month, Number(dayAfter ?? dayFirst)).getTime();
}
