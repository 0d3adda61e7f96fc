import { memo, useId } from 'react';
import { StyleSheet } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { type WashStop, washRamp } from './wash-stops';

interface WashFillProps {
  color: string;
  alphas?: readonly number[];
  stops?: readonly WashStop[];
}

/** Fills its parent with one colour of changing opacity. */
export const WashFill = memo(function WashFill({ color, alphas, stops }: WashFillProps) {
  const id = `wash${useId().replace(/\W/g, '')}`;
  return (
    <Svg
      style={StyleSheet.absoluteFill}
      width="100%"
      height="100%"
      viewBox="0 0 1 1"
      preserveAspectRatio="none"
      pointerEvents="none"
    >
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
          {washRamp(color, alphas, stops).map((stop, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: stops have no other identity
            <Stop key={index} {...stop} />
          ))}
        </LinearGradient>
      </Defs>
      <Rect width="1" height="1" fill={`url(#${id})`} />
    </Svg>
  );
});
