import { View } from 'react-native';
import { type Palette, usePalette } from '@/kit';
import type { DotTone } from '../vitals-text';

const COLOR_ROLE = { online: 'good', offline: 'error', asleep: 'rule2', unknown: 'textTertiary' } as const;

const dotColor = ({ colors }: Palette, tone: DotTone): string => colors[COLOR_ROLE[tone]];

/** How a camera is doing, at a glance. */
export function HealthDot({ tone, size = 14 }: { tone: DotTone; size?: number }) {
  const palette = usePalette();
  const backgroundColor = dotColor(palette, tone);
  return <View style={{ width: size, height: size, borderRadius: palette.radius.dot, backgroundColor }} />;
}
