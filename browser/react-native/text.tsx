import type { LayoutChangeEvent, TextProps } from 'react-native';
import { Text as PlainText } from 'react-native-web';
import { pixelsPerUnit } from './screen-size';

interface Line {
  x: number;
  y: number;
  width: number;
  height: number;
}

function linesOf(text: Element): Line[] {
  const range = document.createRange();
  range.selectNodeContents(text);
  const zoom = pixelsPerUnit();
  const origin = text.getBoundingClientRect();
  const lines: Line[] = [];
  // Words of another style have boxes of their own in the same line.
  for (const box of range.getClientRects()) {
    const [x, y, width, height] = [box.left - origin.left, box.top - origin.top, box.width, box.height].map(
      (length) => length / zoom,
    ) as [number, number, number, number];
    const last = lines.at(-1);
    if (last && y + height / 2 < last.y + last.height) last.width = Math.max(last.width, x + width - last.x);
    else lines.push({ x, y, width, height });
  }
  return lines;
}

/** Also tells the lines into which it was laid out. */
export function Text({ onTextLayout, onLayout, ...props }: TextProps) {
  if (!onTextLayout) return <PlainText {...props} onLayout={onLayout} />;
  const tell = (event: LayoutChangeEvent) => {
    onLayout?.(event);
    const { target } = event.nativeEvent as unknown as { target: Element };
    onTextLayout({ nativeEvent: { lines: linesOf(target) } } as never);
  };
  return <PlainText {...props} onLayout={tell} />;
}
