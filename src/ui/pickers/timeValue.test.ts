/*
 * Checks how loosely typed text becomes a time: parts are held within the clock, and missing ones
 * count as 0.
 */
import { expect, it } from 'vitest';
import { isWholeHour, readPart, readTimeValue, readWholeTime, writeTimeValue } from './timeValue';

it.each([
  ['75', 59],
  ['7', 7],
  ['08', 8],
  ['-5', 0],
  ['', 0],
  ['12abc', 12],
])('reads the minutes "%s" as %i', (text, minute) => {
  expect(readPart(text, 59)).toBe(minute);
});

it.each([
  ['9:5', '09:05'],
  ['18', '18:00'],
  ['x:30', '00:30'],
])('reads the time "%s" as %s', (value, time) => {
  expect(writeTimeValue(readTimeValue(value))).toBe(time);
});

// Three digits give one to the hour and two to the minutes, while two are only an hour and give
// undefined.
it.each([
  ['0930', '09:30'],
  ['930', '09:30'],
  ['2130', '21:30'],
  ['21', undefined],
])('reads "%s" in the field of the hour as %s', (digits, time) => {
  const whole = readWholeTime(digits);
  expect(whole && writeTimeValue(whole)).toBe(time);
});

// After 0, 1 or 2 another digit may follow; 3 can't begin a two-digit hour.
it('waits for a second digit only where the hour can have one', () => {
  expect(['0', '1', '2', '3', '9', '09'].filter(isWholeHour)).toEqual(['3', '9', '09']);
});
