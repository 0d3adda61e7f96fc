interface Size {
  width: number;
  height: number;
}

/** A picture that has told its shape. */
export interface LoadedLogo {
  uri: string;
  aspect: number;
}

export type ResolvedLogo = Partial<Size> & { uri?: string };

const aspectOf = ({ width, height }: Partial<Size>): number | null => (width && height ? width / height : null);

export function loadedLogo(uri: string | undefined, size: Size): LoadedLogo | null {
  const aspect = aspectOf(size);
  return uri && aspect ? { uri, aspect } : null;
}

/** A new logo never borrows the shape of the one before. */
export function logoAspect(resolved: ResolvedLogo | null, loaded: LoadedLogo | null): number | null {
  if (!resolved) return null;
  return aspectOf(resolved) ?? (loaded && loaded.uri === resolved.uri ? loaded.aspect : null);
}

/** A square until the shape is known. */
export function mastheadLogoSize(box: number, aspect: number | null, maxWidth: number, inset: number): Size {
  const height = box - 2 * inset;
  return { height, width: aspect === null ? height : Math.min(height * aspect, maxWidth - 2 * inset) };
}
