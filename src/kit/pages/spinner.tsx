import { useEffect, useState } from 'react';
import { ActivityIndicator, Animated, Easing, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/texts/i18n';
import { usePalette } from '@/kit/palette/palette';

const LOOP_MS = 1050;
const DIM = 0.2;
const BLOCKS = [0, 1, 2];

export interface SpinnerProps {
  size?: 'large' | 'small';
  /** Takes all the room there is and paints it. */
  fill?: boolean;
  color?: string;
  look?: 'blocks' | 'ring';
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1 },
});

export function Spinner({ size = 'large', fill = true, color, look = 'blocks' }: SpinnerProps) {
  const t = useTexts();
  const { colors } = usePalette();
  return (
    <View
      accessibilityRole="progressbar"
      accessibilityLabel={t('qhfqd4s5')}
      style={[styles.row, fill && styles.fill, fill && { backgroundColor: colors.background }]}
    >
      {look === 'ring' ? (
        <ActivityIndicator size={size} color={color ?? colors.accent} />
      ) : (
        <Blocks large={size === 'large'} color={color ?? colors.primary} />
      )}
    </View>
  );
}

/** Three blocks that light up one after another. */
function Blocks({ large, color }: { large: boolean; color: string }) {
  const { isTV } = usePalette();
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

  const side = Math.round((large ? 9 : 5) * (isTV ? 1.5 : 1));
  const block = { width: side, height: side, marginHorizontal: side / 3, backgroundColor: color };
  return BLOCKS.map((index) => {
    const opacity = beat.interpolate({
      inputRange: [index, index + 0.5, index + 1],
      outputRange: [DIM, 1, DIM],
      extrapolate: 'clamp',
    });
    return <Animated.View key={index} style={[block, { opacity }]} />;
  });
}
