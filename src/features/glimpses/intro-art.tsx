import { memo, useId } from 'react';
import { View } from 'react-native';
import { Circle, Defs, G, LinearGradient, Path, RadialGradient, Rect, Stop, Svg } from 'react-native-svg';
import { usePalette } from '@/kit';

const SHAPE = 0.6;
const STAR_CORNERS = 10;

/** Four points, drawn in at the waist. */
function sparkle(x: number, y: number, r: number): string {
  const waist = 0.28 * r;
  const points = [
    [0, -r],
    [waist, -waist],
    [r, 0],
    [waist, waist],
    [0, r],
    [-waist, waist],
    [-r, 0],
    [-waist, -waist],
  ] as const;
  return `M${points.map(([dx, dy]) => `${x + dx} ${y + dy}`).join(' L')} Z`;
}

function star(x: number, y: number, outer: number, inner: number): string {
  const corners = Array.from({ length: STAR_CORNERS }, (_, corner) => {
    const angle = (corner * 2 * Math.PI) / STAR_CORNERS;
    const r = corner % 2 === 0 ? outer : inner;
    return `${(x + r * Math.sin(angle)).toFixed(1)} ${(y - r * Math.cos(angle)).toFixed(1)}`;
  });
  return `M${corners.join(' L')} Z`;
}

/** A stack of trailers among sparkles. */
export const GlimpseIntroArt = memo(function GlimpseIntroArt({ width }: { width: number }) {
  const { colors, radius } = usePalette();
  // Two drawings on one screen must not share their gradients.
  const id = `glimpse${useId().replace(/\W/g, '')}`;
  const backCard = (turn: number, opacity: number, caption: number) => (
    <G transform={`rotate(${turn} 150 98)`} opacity={opacity}>
      <Rect x={68} y={36} width={164} height={102} rx={radius.soft} fill={colors.surfaceVariant} />
      <Rect x={82} y={112} width={caption} height={6} rx={3} fill={colors.textSecondary} opacity={0.6} />
    </G>
  );
  return (
    <View pointerEvents="none" accessible={false} importantForAccessibility="no-hide-descendants">
      <Svg width={width} height={Math.round(width * SHAPE)} viewBox="0 0 300 180">
        <Defs>
          <RadialGradient id={`${id}glow`} cx="50%" cy="54%" r="56%">
            <Stop offset="0" stopColor={colors.primary} stopOpacity={0.42} />
            <Stop offset="1" stopColor={colors.primary} stopOpacity={0} />
          </RadialGradient>
          <LinearGradient id={`${id}card`} x1="0" y1="0" x2="1" y2="1">
            <Stop offset="0" stopColor={colors.primary} />
            <Stop offset="1" stopColor={colors.accent} />
          </LinearGradient>
          <LinearGradient id={`${id}shade`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0.35" stopColor={colors.background} stopOpacity={0} />
            <Stop offset="1" stopColor={colors.background} stopOpacity={0.6} />
          </LinearGradient>
        </Defs>
        <Rect width={300} height={180} fill={`url(#${id}glow)`} />
        {backCard(-9, 0.5, 60)}
        {backCard(8, 0.72, 88)}
        <Rect x={68} y={40} width={164} height={102} rx={radius.soft} fill={`url(#${id}card)`} />
        <Rect x={68} y={40} width={164} height={102} rx={radius.soft} fill={`url(#${id}shade)`} />
        <Circle cx={150} cy={88} r={20} fill={colors.onPrimary} opacity={0.92} />
        <Path d="M144 77.5 L160.5 88 L144 98.5 Z" fill={colors.primary} />
        <Rect x={80} y={120} width={72} height={7} rx={3.5} fill={colors.onPrimary} opacity={0.9} />
        <Rect x={80} y={131} width={44} height={5} rx={2.5} fill={colors.onPrimary} opacity={0.55} />
        <Circle cx={226} cy={46} r={14} fill={colors.surface} />
        <Path d={star(226, 46.5, 9.5, 4)} fill={colors.accent} />
        <Path d={sparkle(44, 52, 9)} fill={colors.accent} opacity={0.9} />
        <Path d={sparkle(262, 128, 7)} fill={colors.accent} opacity={0.8} />
        <Path d={sparkle(58, 144, 5)} fill={colors.textPrimary} opacity={0.6} />
        <Path d={sparkle(250, 24, 4)} fill={colors.textPrimary} opacity={0.5} />
      </Svg>
    </View>
  );
});
