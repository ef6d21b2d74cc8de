import type { StoredTime } from '../../../../common/types/stored';
import { formatStoredTime } from '../../../utils/time/storedTime';
import { readTime } from '../../../utils/time/timeText';

const DIGITS = /^\d+$/;

/** Milliseconds since the epoch; 0 for what is missing or unreadable. The database's form is UTC. */
export function parseTimestamp(value: unknown): number {
  if (typeof value === 'number') return Number.isFinite(value) ? value : 0;
  if (typeof value !== 'string') return 0;
  const text = value.trim();
  if (DIGITS.test(text)) return Number(text);
  const isIso = /[TZ]|[+-]\d{2}:?\d{2}$/.test(text);
  const time = readTime(isIso ? text : `${text.replace(' ', 'T')}Z`).getTime();
  return (Number.isNaN(time) ? readTime(text).getTime() : time) || 0;
}

/** Nothing for nothing, so that a column keeps its value; null for what is no time. */
export function toSQLiteDateTime(value: unknown): StoredTime | null | undefined {
  if (value === undefined) return undefined;
  if (typeof value === 'number') return format(new Date(value));
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (/^\d{4}-\d{2}-\d{2}\s\d{2}:\d{2}:\d{2}$/.test(text)) return text;
  return format(DIGITS.test(text) ? new Date(Number(text)) : readTime(text));
}

function format(moment: Date): StoredTime | null {
  return Number.isNaN(moment.getTime()) ? null : formatStoredTime(moment);
}
