/** Reads of free-form rows: a value of another kind counts as missing. */
export const textIn = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null;

/** Also of a text. */
export function numberIn(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
}
