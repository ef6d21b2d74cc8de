import { twoDigits } from '../../utils/time/clockTexts';

interface TimeOfDay {
  readonly hour: number;
  readonly minute: number;
}

export const LATEST = { hour: 23, minute: 59 } as const;

/** A time travels as HH:MM. A part that doesn't read counts as 0. */
export function readTimeValue(value: string): TimeOfDay {
  const [hour = '', minute = ''] = value.split(':');
  return { hour: readPart(hour, LATEST.hour), minute: readPart(minute, LATEST.minute) };
}

export function writeTimeValue({ hour, minute }: TimeOfDay): string {
  return `${twoDigits(hour)}:${twoDigits(minute)}`;
}

/** The whole number with which a text begins, within the clock. */
export function readPart(text: string, latest: number): number {
  const number = Number.parseInt(text, 10);
  return Number.isNaN(number) ? 0 : Math.min(Math.max(number, 0), latest);
}
