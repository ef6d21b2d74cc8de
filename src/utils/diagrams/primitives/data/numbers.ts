import { isFiniteNumber } from '../../../../../common/isFiniteNumber';

/** A number, also one that was written as text. The error names the field. */
export function requireNumber(value: unknown, field: string): number {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  if (!isFiniteNumber(number)) throw new Error(`${field} 必须是数字`);
  return number;
}

export function formatChartNumber(value: number): string {
  if (!Number.isFinite(value)) return '';
  if (Number.isInteger(value)) return String(value);
  return String(Math.abs(value) >= 100 ? Math.round(value * 100) / 100 : Number(value.toFixed(1)));
}
