/*
 * Checks that a link within the page shrinks to its words while its surroundings stay untouched.
 */
import { expect, it } from 'vitest';
import { withoutInnerLinks } from './withoutInnerLinks';

it('leaves the words of a footnote link, and other links and code as they are', () => {
  const rest = ' [web](https://a.example/#b) `a[i](#x)` \\[no](#link)';
  expect(withoutInnerLinks(`year[\\[1\\]](#footnote-2)${rest}`)).toBe(`year\\[1\\]${rest}`);
});
