/**
 * Accepts numbers alone: "5", NaN and Infinity fail, since nothing is converted.
 */
export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value);
}
