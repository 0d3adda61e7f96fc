import { type ReactNode, useMemo } from 'react';
import { PicturePalette } from '@/kit';
import { type BoundPage, Late } from './late-page';

/** Draws a page of the host's tables with what its row gives it. */
export function Bound<Given, Rest extends object>({
  to,
  given,
  ...rest
}: { to: BoundPage<Given, Rest>; given: Given } & Rest): ReactNode {
  const props = useMemo(() => to.give(given), [to, given]);
  const page = <Late page={to.page} {...props} {...(rest as unknown as Rest)} />;
  return to.ground === 'picture' ? <PicturePalette>{page}</PicturePalette> : page;
}
