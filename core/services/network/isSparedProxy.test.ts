import { expect, it } from 'vitest';
import { isSparedProxy } from './isSparedProxy';

it.each([
  ['*', true],
  ['other.test, Speech.Example', true],
  ['.example', true],
  ['*.example:443', true],
  ['speech.example:8443', false],
  ['ch.example', false],
  ['', false],
])('reads the list "%s"', (NO_PROXY, isSpared) => {
  expect(isSparedProxy('speech.example', '443', { NO_PROXY })).toBe(isSpared);
});
