import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

const LOOP_MS = 1050;
const DIM = 0.2;
const BLOCKS = [0, 1, 2];

/** Three blocks that light up one after another. The native driver runs them, so they keep pace on a busy device. */
export function PulseBlocks({ style }: { style: StyleProp<ViewStyle> }): ReactNode {
  const [beat] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const loop = Animated.loop(
      Animated.timing(beat, {
        toValue: BLOCKS.length,
        duration: LOOP_MS,
        easing: Easing.linear,
        useNativeDriver: true,
      }),
    );
    loop.start();
    return () => loop.stop();
  }, [beat]);

  return BLOCKS.map((index) => {
    const opacity = beat.interpolate({
      inputRange: [index, index + 0.5, index + 1],
      outputRange: [DIM, 1, DIM],
      extrapolate: 'clamp',
    });
    return <Animated.View key={index} style={[style, { opacity }]} />;
  });
}
