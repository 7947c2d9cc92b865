/** Digits with at most one point and one comma, as they come while typing. */
export const lengthPattern = /^\d*\.?,?\d*$/;

/** Reads "1.5" and "1,5" alike. An empty field reads as 0, a text that is no number as nothing. */
export function readLength(text: string): number | null {
  if (!lengthPattern.test(text)) return null;
  const value = Number(text.replace(',', '.'));
  return Number.isNaN(value) ? null : value;
}

export const clamp = (value: number, min: number, max: number): number => Math.min(Math.max(value, min), max);
