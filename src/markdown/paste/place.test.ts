/*
 * Checks `movePlace` on drawn texts: `read` splits a marked string into plain text and place, and
 * each case compares the moved place with the one drawn in the second string.
 */
import { expect, it } from 'vitest';
import { movePlace } from './place';

/** "|" is the caret, "[" and "]" stand around a selection. */
function read(marked: string) {
  const text = marked.replace(/[[\]|]/g, '');
  const start = marked.search(/[[|]/);
  // One less, as the `[` in front is taken out too: in `a[bc]d` the `]` is at 4 and the selection
  // ends at 3.
  const end = marked.includes(']') ? marked.indexOf(']') - 1 : start;
  return { text, place: { start, end } };
}

it.each([
  ['typed on behind it', 'ab|', 'ab|xy'],
  ['typed in front', 'ab|cd', 'xyab|cd'],
  ['deleted in front', 'abc|d', 'a|d'],
  ['replaced the text around it', 'a bcd| e', 'a xy| e'],
  ['typed behind a selection', 'a[bc]d', 'a[bc]dx'],
  ['typed in front of a selection', 'a[bc]d', 'ax[bc]d'],
  ['replaced the selection', 'a[bc]d', 'a|xd'],
  ['replaced the end of a selection', 'a[bc]d', 'a|bx'],
])('follows the text when the user has %s', (_what, before, after) => {
  const { text, place } = read(before);
  expect(movePlace(place, text, read(after).text)).toEqual(read(after).place);
});
