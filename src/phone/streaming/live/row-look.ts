import type { Palette } from '@/kit';

/** A programme's line in a list; its title stands out. */
export const rowLook = ({ spacing }: Palette) =>
  ({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(3),
    },
    texts: { flex: 1 },
    title: { fontWeight: '700' },
  }) as const;
