interface LineParts {
  /** The line can be pressed. */
  tap: boolean;
  /** It ends in a switch. */
  flips: boolean;
  /** It ends in a control of its own, which may lie below it. */
  end: boolean;
  endBelow: boolean;
  arrow?: boolean;
}

interface LineShape {
  tail: 'below' | 'end' | 'switch' | 'value';
  tappable: boolean;
  arrow: boolean;
}

/** What a line of the preferences ends in, and whether all of it can be pressed. */
export function prefLineShape({ tap, flips, end, endBelow, arrow }: LineParts): LineShape {
  const tail = end ? (endBelow ? 'below' : 'end') : flips ? 'switch' : 'value';
  const tappable = tap && !flips;
  return { tail, tappable, arrow: tail === 'value' && (arrow ?? tappable) };
}
