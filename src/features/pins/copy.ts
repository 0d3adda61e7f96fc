/** The viewer's own list, on whatever screen it is met. */
export const PINS_COPY = {
  title: 'q79s3gqv',
  pickTitle: 'q46cxija',
  picks: { all: 'qed8mhoe', reel: 'q3mt5vgd', saga: 'qcds0pk4', station: 'qfs9vgah', fixture: 'q852q9ss' },
  shelves: { reel: 'qhc93mc8', saga: 'q56naq9l', station: 'q8ggw1c6', fixture: 'q2v0ngva' },
  /** Takes `section`. */
  nothingIn: 'qgeuhto7',
  nothing: 'q64mb57h',
  loadFault: 'qhk7649t',
  partialFault: 'qengqipx',
  retry: 'qhp6k781',
  unpinTitle: 'qcffyna4',
  remove: 'qaz3nlfw',
  cancel: 'q6mclsnh',
  unpinFailed: 'qh4f6szc',
  pinFailed: 'q7j0g6ds',
  watched: 'q9i7ajz0',
  resume: 'q91ywr5l',
  /** For a series of which something was watched, but not all. */
  unwatched: 'q3zrq3za',
  /** Takes `watched` and `total`. */
  watchedCount: 'qvpvhu2g',
  /** One sentence around a link. */
  glimpses: { prefix: 'q83evta1', link: 'qcl5aeca', suffix: 'qfzp2kza' },
} as const;

export const MENU_COPY = { pin: 'qamzmf7k', unpin: 'q8bppes8', dropRecent: 'qaylrx9c' } as const;

/** What to say when a toggle failed, by the state from before it. */
export function pinFailureCopy(pinned: boolean): string {
  return pinned ? PINS_COPY.unpinFailed : PINS_COPY.pinFailed;
}
