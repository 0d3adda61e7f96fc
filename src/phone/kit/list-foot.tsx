import { View } from 'react-native';
import { Spinner, usePalette } from '@/kit';

/** Ends a list: a spinner while the next page comes, and the room that something floating needs. */
export function ListFoot({ busy, room = 0 }: { busy: boolean; room?: number }) {
  const { spacing } = usePalette();
  return (
    <View style={{ alignItems: 'center', paddingTop: spacing(4), paddingBottom: spacing(2) + room }}>
      {busy ? <Spinner size="small" fill={false} /> : null}
    </View>
  );
}
