/** The television's poster card, 2:3. */
export const LOUNGE_COVER = { width: 204, height: 306 } as const;
/** The television's card for stations and wide art, 16:9. */
export const LOUNGE_WIDE = { width: 226, height: 127 } as const;

export type ArtShape = 'cover' | 'wide';

export function coverHeight(width: number, shape: ArtShape = 'cover'): number {
  return Math.round(shape === 'wide' ? (width * 9) / 16 : width * 1.5);
}

/** The diameter of the arrow disc in a rail's last cell. */
export function moreArrowSize(width: number, height: number): number {
  return Math.round(Math.min(width, height) * 0.32);
}

/** The card that gets focus back when a rail's last cell is pressed. */
export function moreAnchor<Node>(count: number, first: Node, last: Node): Node {
  return count === 1 ? first : last;
}

/** A progress share between 0 and 1, or null where there is none. */
export function shareOf(value: number | null | undefined): number | null {
  if (value === null || value === undefined || Number.isNaN(value)) return null;
  return Math.min(1, Math.max(0, value));
}

/** The plate behind logos and art. */
export function artPlate(light: boolean, ink: string, plain: string): string {
  return light ? ink : plain;
}

/** What a Left press at a rail's lead edge aims at; a limited edge gives it only while it has focus. */
export function leadEdgeTag<Tag>(tag: Tag, focused: boolean, limited: boolean): Tag | undefined {
  return focused || !limited ? tag : undefined;
}
