/** A number as "07". */
export const twoDigits = (value: number): string => `${value}`.padStart(2, '0');
