import { isFiniteNumber } from '../../../../../common/isFiniteNumber';

/** A number, also one that was written as text. The error names the field. */
export function requireNumber(value: unknown, field: string): number {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  if (!isFiniteNumber(number)) throw new Error(`${field} 必须是数字`);
  return number;
}

/** At most two decimals, and below 1 three digits that count, or small values would all read as 0. */
export function formatChartNumber(value: number): string {
  if (!Number.isFinite(value)) return '';
  return String(Number(Math.abs(value) < 1 ? value.toPrecision(3) : value.toFixed(2)));
}
