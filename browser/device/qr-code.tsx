import qrcode from 'qrcode-generator';
import { memo, useMemo } from 'react';
import type { QrCodeProps } from '@/device';

/** Modules of empty ground that readers need around the code. */
const MARGIN = 2;
/** The smallest version that holds the text. */
const FITTING = 0;

// The package writes one byte a character otherwise, which spoils every text beyond Latin-1.
qrcode.stringToBytes = (text) => [...new TextEncoder().encode(text)];

function modulesPath(value: string): { path: string; width: number } {
  const code = qrcode(FITTING, 'M');
  code.addData(value);
  code.make();
  const count = code.getModuleCount();
  let path = '';
  for (let row = 0; row < count; row++) {
    for (let column = 0; column < count; column++) {
      if (code.isDark(row, column)) path += `M${column + MARGIN} ${row + MARGIN}h1v1h-1z`;
    }
  }
  return { path, width: count + 2 * MARGIN };
}

export const QrCode = memo(function QrCode({ value, size, color = 'black', backgroundColor = 'white' }: QrCodeProps) {
  const { path, width } = useMemo(() => modulesPath(value), [value]);
  return (
    <svg width={size} height={size} viewBox={`0 0 ${width} ${width}`} shapeRendering="crispEdges" aria-hidden="true">
      <rect width={width} height={width} fill={backgroundColor} />
      <path d={path} fill={color} />
    </svg>
  );
});
