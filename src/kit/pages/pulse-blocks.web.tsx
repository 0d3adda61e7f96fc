import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

const LOOP_MS = 1050;
const DIM = 0.2;

/** The share of the loop in which a block rises and falls is a third, as there are three. */
const pulse = {
  opacity: DIM,
  animationDuration: `${LOOP_MS}ms`,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'linear',
  animationKeyframes: {
    '0%': { opacity: DIM },
    '16.667%': { opacity: 1 },
    '33.333%': { opacity: DIM },
    '100%': { opacity: DIM },
  },
};

const styles = StyleSheet.create({
  first: pulse as ViewStyle,
  second: { ...pulse, animationDelay: `${LOOP_MS / 3}ms` } as ViewStyle,
  third: { ...pulse, animationDelay: `${(2 * LOOP_MS) / 3}ms` } as ViewStyle,
});

/** A browser has no native driver, but its own animations need no script for each frame either. */
export function PulseBlocks({ style }: { style: StyleProp<ViewStyle> }): ReactNode {
  return [styles.first, styles.second, styles.third].map((own, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a block is its place
    <View key={index} style={[own, style]} />
  ));
}
