import { twoDigits } from '../../utils/time/clockTexts';

export interface TimeOfDay {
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

/** For a field that holds the hour and was given "0930" or "930". Nothing for what is only an hour. */
export function readWholeTime(digits: string): TimeOfDay | undefined {
  const [, hour, minute] = /^(\d{1,2})(\d{2})$/.exec(digits) ?? [];
  return hour && minute ? readTimeValue(`${hour}:${minute}`) : undefined;
}

/** For digits that ran on from the hour into the minutes: "130" is half past one, and "1300" one o'clock. */
export function readRunOn(digits: string): TimeOfDay | undefined {
  const isTwoDigitHour = digits.startsWith('0') || Number(digits.slice(1)) > LATEST.minute;
  return digits.length === 3 && isTwoDigitHour ? undefined : readWholeTime(digits);
}

/** Whether the next digit must be one of the minutes. */
export function isWholeHour(digits: string): boolean {
  return digits.length > 1 || Number(digits) > 2;
}
