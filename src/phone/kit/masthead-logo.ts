interface Size {
  width: number;
  height: number;
}

/** A square until the shape is known. */
export function mastheadLogoSize(box: number, aspect: number | null, maxWidth: number, inset: number): Size {
  const height = box - 2 * inset;
  return { height, width: aspect === null ? height : Math.min(height * aspect, maxWidth - 2 * inset) };
}
