import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation';
import { type Palette, usePaletteStyles } from '@/kit';
import { IconPress } from '@/phone/kit/icon-press';
import { STASH_COPY } from './copy';
import { useStashOwner } from './owner';
import { shelfStashes } from './plans';
import { useStashFact } from './stashes';

const SIZE = 44;

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    button: {
      alignItems: 'center',
      justifyContent: 'center',
      width: SIZE,
      height: SIZE,
      marginLeft: -spacing(2),
      marginRight: spacing(4),
      borderRadius: radius.round,
      backgroundColor: colors.surfaceVariant,
    },
  });
}

/** Leads to the downloads from beside a search field, once there are some. */
export function StashButton({ onPress }: { onPress: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const owner = useStashOwner();
  const some = useStashFact((items) => shelfStashes(items, false, owner).rows[0]?.id ?? null);
  return some === null ? null : (
    <IconPress icon="download" size={18} style={styles.button} label={t(STASH_COPY.downloads)} onPress={onPress} />
  );
}
