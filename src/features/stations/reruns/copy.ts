import { TV_TEXT } from '../copy';

/** The order of past programmes, as shown and as spoken. */
export const ORDER_COPY = {
  newest: { shown: 'qf1sgcjm', spoken: TV_TEXT.newestFirst },
  oldest: { shown: 'q9b5m31z', spoken: TV_TEXT.oldestFirst },
} as const;
