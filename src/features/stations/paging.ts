import type { RowPage } from './records.types';

type Page = Pick<RowPage<unknown>, 'received'>;

/** Where the next page of rows begins; undefined after a short one. */
export function nextRowsOffset(last: Page, pages: readonly Page[], limit: number): number | undefined {
  return last.received < limit ? undefined : pages.reduce((sum, { received }) => sum + received, 0);
}

/** How many days back the next run of days begins. Counted in runs asked for: a service may send more days than that. */
export function nextDaysOffset(last: Page, pages: readonly Page[], daysPerPage: number): number | undefined {
  return last.received < daysPerPage ? undefined : pages.length * daysPerPage;
}
