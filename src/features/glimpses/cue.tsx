import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Circle, Path, Rect, Svg } from 'react-native-svg';
import { useLatest } from '@/foundation';
import { usePalette } from '@/kit';

const FADE_MS = 220;
const DIM = 0.3;
const SIZE = 56;
const SWIPE_MS = 1700;
const DPAD_MS = 1800;

interface GlimpseCueProps {
  visible: boolean;
  mode: 'swipe' | 'dpad';
  /** Read aloud; without it the cue is only a drawing. */
  label?: string;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** Shows how to page: the arrows of a remote control that light up in turn, or a finger that swipes. */
export function GlimpseCue({ visible, mode, label, size = SIZE, style }: GlimpseCueProps) {
  const [fade] = useState(() => new Animated.Value(0));
  const [mounted, setMounted] = useState(visible);
  const wanted = useLatest(visible);
  if (visible && !mounted) setMounted(true);
  useEffect(() => {
    const run = Animated.timing(fade, { toValue: visible ? 1 : 0, duration: FADE_MS, useNativeDriver: true });
    run.start(({ finished }) => {
      if (finished && !wanted.current) setMounted(false);
    });
    return () => run.stop();
  }, [visible, fade, wanted]);
  if (!mounted) return null;
  return (
    <Animated.View
      pointerEvents="none"
      accessible={Boolean(label)}
      accessibilityLabel={label || undefined}
      style={[style, { opacity: fade }]}
    >
      {mode === 'swipe' ? <PhoneFigure size={size} /> : <RemoteFigure size={size} />}
    </Animated.View>
  );
}

/** Runs from 0 to 1 again and again. */
function usePhase(periodMs: number): Animated.Value {
  const [phase] = useState(() => new Animated.Value(0));
  useEffect(() => {
    phase.setValue(0);
    const loop = Animated.loop(
      Animated.timing(phase, { toValue: 1, duration: periodMs, easing: Easing.linear, useNativeDriver: true }),
    );
    loop.start();
    return () => loop.stop();
  }, [phase, periodMs]);
  return phase;
}

const over = (phase: Animated.Value, inputRange: number[], outputRange: number[]) =>
  phase.interpolate({ inputRange, outputRange });

/** A drawing of its own, so that only its opacity changes. */
function Layer({ opacity, children }: { opacity: ReturnType<typeof over>; children: ReactNode }) {
  return <Animated.View style={[StyleSheet.absoluteFill, { opacity }]}>{children}</Animated.View>;
}

function RemoteFigure({ size }: { size: number }) {
  const { colors } = usePalette();
  const phase = usePhase(DPAD_MS);
  const chevron = (d: string) => (
    <Svg width={size} height={size} viewBox="0 0 52 52">
      <Path d={d} fill="none" stroke={colors.onMedia} strokeWidth={3} strokeLinecap="round" strokeLinejoin="round" />
    </Svg>
  );
  return (
    <View style={{ width: size, height: size }}>
      <Svg width={size} height={size} viewBox="0 0 52 52">
        <Circle cx={26} cy={26} r={24} fill={colors.mediaScrim} stroke={colors.mediaEdge} strokeWidth={2} />
        <Circle cx={26} cy={26} r={7.5} fill="none" stroke={colors.mediaEdge} strokeWidth={2} />
        <Path d="M8 22 L4 26 L8 30 M44 22 L48 26 L44 30" fill="none" stroke={colors.mediaHairline} strokeWidth={2} />
      </Svg>
      <Layer opacity={over(phase, [0, 0.18, 0.4, 1], [DIM, 1, DIM, DIM])}>{chevron('M20 12.5 L26 6.5 L32 12.5')}</Layer>
      <Layer opacity={over(phase, [0, 0.5, 0.68, 0.9, 1], [DIM, DIM, 1, DIM, DIM])}>
        {chevron('M20 39.5 L26 45.5 L32 39.5')}
      </Layer>
    </View>
  );
}

function PhoneFigure({ size }: { size: number }) {
  const { colors, radius } = usePalette();
  const phase = usePhase(SWIPE_MS);
  const width = Math.round(0.62 * size);
  const finger = Math.round(0.19 * size);
  return (
    <View style={{ width, height: size, alignItems: 'center' }}>
      <Svg width={width} height={size} viewBox="0 0 32 52" style={StyleSheet.absoluteFill}>
        <Rect
          x={2}
          y={2}
          width={28}
          height={48}
          rx={7}
          fill={colors.mediaScrim}
          stroke={colors.mediaEdge}
          strokeWidth={2}
        />
        <Path d="M13 46.5 H19" stroke={colors.mediaHairline} strokeWidth={1.5} strokeLinecap="round" />
      </Svg>
      <Animated.View
        style={{ position: 'absolute', top: 0.1 * size, opacity: over(phase, [0, 0.5, 0.72, 1], [DIM, DIM, 1, DIM]) }}
      >
        <Svg width={width / 2} height={0.14 * size} viewBox="0 0 16 8">
          <Path
            d="M2.5 6.5 L8 2 L13.5 6.5"
            fill="none"
            stroke={colors.onMedia}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
      </Animated.View>
      <Animated.View
        style={{
          position: 'absolute',
          bottom: 0.13 * size,
          width: finger,
          height: finger,
          borderRadius: radius.dot,
          backgroundColor: colors.onMedia,
          opacity: over(phase, [0, 0.2, 0.62, 0.78, 1], [0, 1, 1, 0, 0]),
          transform: [{ translateY: over(phase, [0, 0.2, 0.72, 1], [0, 0, -0.4 * size, -0.4 * size]) }],
        }}
      />
    </View>
  );
}
