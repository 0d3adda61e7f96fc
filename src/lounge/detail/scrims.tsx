import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type ScrimDirection, type ScrimRamp, scrimRamp } from './scrim-ramps';

/** A colour gradient over a picture. */
export const LoungeScrim = memo(function LoungeScrim({
  color,
  stops,
  direction,
}: {
  color: string;
  stops: ScrimRamp;
  direction: ScrimDirection;
}) {
  const paint = useMemo(
    () => ({ experimental_backgroundImage: scrimRamp(color, stops, direction) }),
    [color, stops, direction],
  );
  return <View pointerEvents="none" style={[StyleSheet.absoluteFill, paint]} />;
});
