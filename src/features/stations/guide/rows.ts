import type { GuideCell, GuideRow } from './cells';

export function hasListings({ cells }: GuideRow): boolean {
  return cells.some(({ airing }) => airing !== null);
}

export function isLiveCell({ start, end, airing }: GuideCell, nowMs: number): boolean {
  return airing !== null && start <= nowMs && nowMs < end;
}

/** What stands for a whole row: the programme that is on, else the first one listed. */
export function rowLeadCell({ cells }: GuideRow, nowMs: number): GuideCell | null {
  return cells.find((cell) => isLiveCell(cell, nowMs)) ?? cells.find(({ airing }) => airing !== null) ?? null;
}

export function shownGuideRows(rows: readonly GuideRow[], showEmpty: boolean): GuideRow[] {
  return rows.filter((row) => showEmpty || hasListings(row));
}

export function guideCellKey(stationId: string, cellStart: number | string): string {
  return `${stationId}@${cellStart}`;
}
