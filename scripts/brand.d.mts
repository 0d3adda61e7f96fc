/** Its message is one line for whoever wrote the brand. */
export class BrandFault extends Error {}

/** What brand.json holds, each value as a text. */
export function brandFrom(text: string): Record<string, string>;
export function readBrand(): Record<string, string>;

export const BRAND_NAMES: readonly string[];
/** A line about names that the application doesn't read, or an empty text. */
export function unreadNames(brand: Record<string, string>): string;
/** Throws a BrandFault where a picture of the brand is missing. */
export function checkPictures(): void;
