/*
 * Tries each sign of an input method alone: the flag on the event, the flag on the native event
 * within, and the key code.
 */
import { expect, it } from 'vitest';
import { isImeComposing } from './isImeComposing';

it.each([
  [{ isComposing: true }, true],
  [{ nativeEvent: { isComposing: true } }, true],
  [{ keyCode: 229 }, true],
  [{ keyCode: 13, nativeEvent: { isComposing: false } }, false],
])('tells that %j belongs to an input method', (event, isComposing) => {
  expect(isImeComposing(event)).toBe(isComposing);
});
