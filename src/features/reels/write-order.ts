/** The way to a fact of a title: its viewer, its id, which fact, and for a series' marks season and episode. */
export type FactPath = readonly (string | number | null)[];

/** Whether one holds the other: a season's marks hold those of its episodes. */
export const covers = (whole: FactPath, part: FactPath): boolean => whole.every((step, at) => step === part[at]);

export const ratingPath = (viewer: number | null, id: string): FactPath => [viewer, id, 'rating'];

/** Where a viewer is in a title, a season or an episode, and whether it counts as watched. */
export const placePath = (viewer: number | null, id: string, ...inSaga: readonly number[]): FactPath => [
  viewer,
  id,
  'place',
  ...inSaga,
];

interface Running {
  path: FactPath;
  ended: Promise<unknown>;
}

const running = new Set<Running>();

/**
 * Starts a write once all earlier ones of the same fact have ended: the service then keeps what was chosen last, however
 * long an answer takes. Writes of different facts don't wait for each other.
 */
export function inOrder<Result>(path: FactPath, write: () => Promise<Result>): Promise<Result> {
  const earlier = [...running].filter((other) => covers(other.path, path) || covers(path, other.path));
  const result = earlier.length > 0 ? Promise.all(earlier.map(({ ended }) => ended)).then(write) : write();
  const mine: Running = { path, ended: result.catch(() => {}) };
  running.add(mine);
  void mine.ended.then(() => running.delete(mine));
  return result;
}
