import { formatDistanceToNow, isValid, type Locale, parseISO } from 'date-fns';

const ISO_TIME = /^\d{4}-?\d\d-?\d\d(?:T\d\d:?\d\d(?::?\d\d(?:[.,]\d+)?)?)?(?:Z|[+-]\d\d(?::?\d\d)?)?$/;

/**
 * The moment that a stored time names: milliseconds, an ISO time, or what the database writes, "YYYY-MM-DD HH:MM:SS" in
 * UTC without saying so. Null for nothing and for what cannot be read.
 */
export function parseStoredTime(value: string | number | null | undefined): Date | null {
  if (typeof value === 'number') return validOrNull(new Date(value));
  const text = value?.trim();
  if (!text) return null;
  if (/^\d+$/.test(text)) return validOrNull(new Date(Number(text)));
  // `Date` would find a day in "Tue Mar 3 2026" as well.
  if (/[TZ]/.test(text)) return readIsoTime(text);
  return readIsoTime(`${text.replace(' ', 'T')}Z`) ?? validOrNull(new Date(text));
}

interface RelativeTimeOptions {
  readonly locale?: Locale;
  /** Stands for a time that cannot be read. */
  readonly unknownText?: string;
}

/** Such as "3 分钟前". */
export function formatRelativeTime(
  value: string | number | null | undefined,
  { locale, unknownText = '' }: RelativeTimeOptions = {},
): string {
  const time = parseStoredTime(value);
  return time ? formatDistanceToNow(time, { addSuffix: true, locale }) : unknownText;
}

function readIsoTime(text: string): Date | null {
  return ISO_TIME.test(text) ? validOrNull(parseISO(text)) : null;
}

function validOrNull(time: Date): Date | null {
  return isValid(time) ? time : null;
}
