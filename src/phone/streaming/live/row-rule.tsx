import { Rule, usePalette } from '@/kit';

/** Between two rows of a list. */
export function RowRule() {
  const { spacing } = usePalette();
  return <Rule inset={spacing(4)} />;
}
