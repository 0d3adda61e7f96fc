/** Its message is one line for whoever wrote the brand. */
export class BrandFault extends Error {}

/** What brand.json holds, each value as a text. */
export function brandFrom(text: string): Record<string, string>;
export function readBrand(): Record<string, string>;
