/*
 * Checks that targets are kept and trimmed, while script schemes yield nothing, even with
 * capitals, line breaks or control characters in them.
 */
import { expect, it } from 'vitest';
import { sanitizeLinkHref } from './pastedText';

it.each([
  [' https://example.com/a b ', 'https://example.com/a b'],
  ['notes/javascript:x', 'notes/javascript:x'],
  [' JavaScript:alert(1)', ''],
  ['java\nscript:alert(1)', ''],
  ['\u0001vbscript:x', ''],
])('keeps a target unless following it would run a script: %j', (href, kept) => {
  expect(sanitizeLinkHref(href)).toBe(kept);
});
