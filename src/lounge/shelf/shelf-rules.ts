/** How many rails are drawn: they come as the list scrolls and stay. */
export function railsToMount(
  scrollY: number,
  viewport: number,
  railHeight: number,
  count: number,
  current: number,
): number {
  if (count <= 0) return 0;
  const reached = Math.ceil((Math.max(0, scrollY) + Math.max(viewport, railHeight)) / railHeight) + 1;
  return Math.min(count, Math.max(current, reached));
}

/** The row of a category picker that focus starts on. */
export function pickerFocusTarget<Id>(ids: readonly Id[], selected: Id | 'all', hasAll: boolean): Id | 'all' | null {
  if (selected !== 'all' && ids.includes(selected)) return selected;
  return hasAll ? 'all' : (ids[0] ?? null);
}

/** A device that should run few players keeps only the tab that is shown. */
export function keptTabs<Tab>(kept: readonly Tab[], picked: Tab, limit: number): Tab[] {
  return [picked, ...kept.filter((tab) => tab !== picked)].slice(0, Math.max(1, limit));
}
