import { StyleSheet, View } from 'react-native';
import { Spinner } from '@/kit';
import type { Showing } from '@/player/engine/showing.types';
import type { PhoneHost } from './host.types';

/** The player lies over everything, from edge to edge. */
export function PlayerSlot(_: { showing: Showing; host: PhoneHost }) {
  return (
    <View style={styles.screen}>
      <Spinner />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { ...StyleSheet.absoluteFill, backgroundColor: 'black' } });
