import { expect, it } from 'vitest';
import { readPart, readTimeValue, writeTimeValue } from './timeValue';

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
