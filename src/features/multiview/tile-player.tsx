import { memo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { SightSignal } from '@/player/engine/signal/sight-signal';
import type { TileHandle } from './tile';

/** How often a surface tells where it is: a tile only wants to know whether it moves. */
const TILE_TICK_MS = 2000;

/** The picture of a tile, as long as it has one. */
export const TilePlayer = memo(function TilePlayer({
  tile,
  style,
}: {
  tile: TileHandle;
  style?: StyleProp<ViewStyle>;
}) {
  if (!tile.signal) return null;
  const { key, props } = tile.signal;
  return (
    <SightSignal
      key={key}
      {...props}
      engine="native"
      focusFree
      externalPlayback={false}
      resizeMode="contain"
      spinner={false}
      tickMs={TILE_TICK_MS}
      style={style}
    />
  );
});
