import * as z from 'zod/mini';

/** What most fields of a reply hold. Each may also be null or missing. */
export const wireField = {
  text: z.nullish(z.string()),
  number: z.nullish(z.number()),
  flag: z.nullish(z.boolean()),
  /** A number that some services write as a text. */
  either: z.nullish(z.union([z.string(), z.number()])),
  list: z.nullish(z.array(z.unknown())),
};
