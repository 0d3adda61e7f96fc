import { memo } from 'react';
import { Path, Svg } from 'react-native-svg';
import { usePalette } from '@/kit/palette/palette';
import { type IconName, ROUND_GLYPHS, SQUARE_GLYPHS } from './glyphs';

export interface IconProps {
  name: IconName;
  /** The side of its square. */
  size?: number;
  color?: string;
  /** The width of outlines on the grid of 24 units. */
  strokeWidth?: number;
  /** Round suits what lies over video; everything else is square. */
  cap?: 'square' | 'round';
}

const FIXED = { flexShrink: 0 };

/** A pictogram. The element around it takes the presses, and has its label for screen readers. */
export const Icon = memo(function Icon({ name, size = 24, color, strokeWidth, cap }: IconProps) {
  const { colors } = usePalette();
  const ink = color ?? colors.textPrimary;
  const round = cap === 'round';
  const { line, solid, full } = (round && ROUND_GLYPHS[name]) || SQUARE_GLYPHS[name];
  const stroke = {
    stroke: ink,
    strokeWidth: strokeWidth ?? (round ? 2 : 1.75),
    strokeLinecap: round ? 'round' : 'square',
    strokeLinejoin: round ? 'round' : 'miter',
  } as const;
  return (
    // A browser would shrink it beside a long text; a device doesn't.
    <Svg width={size} height={size} viewBox="0 0 24 24" style={FIXED}>
      {line && <Path d={line} fill="none" {...stroke} />}
      {full && <Path d={full} fill={ink} {...stroke} />}
      {solid && <Path d={solid} fill={ink} />}
    </Svg>
  );
});
