/*
 * Checks the edits of the Markdown source on short texts, in several of which a bar marks the
 * caret. Those tests take the bar out and ask for a place, a gap or a yes or no at the position
 * where it stood. Where an edit comes back, `insertAt` carries it out, so that whole texts are
 * compared and not positions.
 */
import { expect, it } from 'vitest';
import { insertAt } from '../../markdown/paste/place';
import { findBlockGap, findImageToDelete, isAtClosingMark, setApart, switchLinePrefix } from './sourceEdits';

it.each([
  ['a heading for a list item', '- item', '## ', '## item'],
  ['the same prefix again', '## item', '## ', 'item'],
  ['no task for one that is done', '- [x] item', '- [ ] ', 'item'],
  ['no prefix', '> item', '', 'item'],
  ['no prefix for a plain line', 'item', '', 'item'],
  ['bullets for all lines', 'a\n- b\n\nc', '- ', '- a\n- b\n\n- c'],
  ['numbers', 'a\n\n- b', '1. ', '1. a\n\n2. b'],
  ['the same numbers again', '1. a\n2. b', '1. ', 'a\nb'],
])('puts %s', (_what, line, prefix, expected) => {
  const text = `before\n${line}\nafter`;
  const end = 'before\n'.length + line.length;
  // A single line is tried with just a caret at its end, several with a selection that begins at
  // 7, right behind the first break.
  const edit = switchLinePrefix(text, { start: line.includes('\n') ? 'before\n'.length : end, end }, prefix);
  expect(insertAt(edit, text, edit.text)).toBe(`before\n${expected}\nafter`);
});

it.each([
  ['behind it', 'Backspace', 'a\n![x](b.png)|\n- c', 'a\n- c'],
  ['behind it', 'Backspace', 'a\n\n![x](b.png)|\n\nc', 'a\n\nc'],
  ['behind it', 'Backspace', 'a\n![x](b.png)| c\nd', 'a\n c\nd'],
  ['before it', 'Delete', '|![x](b.png)\nc', 'c'],
  ['between two', 'Backspace', '![x](a.png)|![y](b.png)', '![y](b.png)'],
  ['between two', 'Delete', '![x](a.png)|![y](b.png)', '![x](a.png)'],
  ['before it', 'Backspace', '|![x](b.png)', undefined],
  ['in it', 'Backspace', 'a ![x](b|.png) c', 'a  c'],
  ['before it', 'Delete', '|![x](b.png)', ''],
  ['before it', 'Backspace', 'a|![x](b.png)', undefined],
  ['behind the text after it', 'Backspace', '![x](b.png) c|', undefined],
] as const)('deletes a picture with the caret %s by %s', (_where, key, marked, expected) => {
  const caret = marked.indexOf('|');
  const text = marked.replace('|', '');
  // A picture with a line to itself takes one break along. In the first case it goes from 2 to 13
  // and the place from 1 to 13, which leaves `a\n- c`.
  const place = findImageToDelete(text, caret, key);
  // Without a picture to delete the result stays undefined, unlike the empty string that is left
  // when the picture was the whole text.
  expect(place && insertAt(place, text, '')).toBe(expected);
});

it.each([
  ['a code block inside a line', '```\n', 'one\nbe|fore', '\n\n', '\n\n'],
  ['a table behind a text', '| a |\n', 'before|\nnext', '\n\n', '\n'],
  ['a callout on a line of its own', '> [!tip] ', 'before\n|\nnext', '', ''],
  ['a callout at the very start', '> [!tip] ', '|text', '', '\n\n'],
  ['bold words', '**', 'be|fore', '', ''],
])('keeps %s apart from the rest of the line', (_what, mark, marked, before, after) => {
  const caret = marked.indexOf('|');
  const text = marked.replace('|', '');
  // A table gets a break behind it even where its line ends, as the next line would otherwise
  // become one more row.
  expect(findBlockGap(text, { start: caret, end: caret }, mark)).toEqual({ before, after });
});

it.each([
  ['```\na\n```', 'be|fore', 'be\n\n```\na\n```\n\nfore'],
  [':::zezar-table v=1\n{}\n:::', 'be|fore', 'be\n\n:::zezar-table v=1\n{}\n:::\n\nfore'],
  ['a\n\n| b |', 'be|fore', 'bea\n\n| b |\n\nfore'],
  ['```\na\n```', 'before\n|\nnext', 'before\n```\na\n```\nnext'],
  ['**a**', 'be|fore', 'be**a**fore'],
  ['## a\n\nb', '|## next', '## a\n\nb\n\n## next'],
  ['- a\n- b', '- one|\n- two', '- one\n- a\n- b\n- two'],
  ['- a\n', '|- b', '- a\n- b'],
  ['a\nb', '```\n|c\n```', '```\na\nbc\n```'],
])('pastes %j where it stays what it is', (inserted, marked, expected) => {
  const place = { start: marked.indexOf('|'), end: marked.indexOf('|') };
  const text = marked.replace('|', '');
  expect(insertAt(place, text, setApart(inserted, text, place))).toBe(expected);
});

it('takes one item out of a list, and not into its neighbours', () => {
  const text = '1. a\n2. b\n3. c';
  // Position 8 is in the second line. Without the blank line above it, the bare `b` would be read
  // as a continuation of the first item.
  const edit = switchLinePrefix(text, { start: 8, end: 8 }, '1. ');
  expect(insertAt(edit, text, edit.text)).toBe('1. a\n\nb\n\n3. c');
});

it('quotes a whole table', () => {
  const text = 'a\n| b |\n| - |\n| c |\n| d |\n\ne';
  // Only the `c` is selected, yet all four rows get the prefix, since a quote widens the selection
  // to the whole table.
  const edit = switchLinePrefix(text, { start: text.indexOf('c'), end: text.indexOf('c') + 1 }, '> ');
  expect(insertAt(edit, text, edit.text)).toBe('a\n> | b |\n> | - |\n> | c |\n> | d |\n\ne');
});

it('gives a prefix to an empty first line', () => {
  // The line start must be 0 here. A search for the break before it would find the one at 0 and
  // put the start at 1, behind the end.
  expect(switchLinePrefix('\nnext', { start: 0, end: 0 }, '# ')).toEqual({ start: 0, end: 0, text: '# ' });
});

it.each([
  ['a **b|** c', '**', true],
  ['a **b** |**c**', '**', false],
  ['**b|**', '*', false],
  ['* a *b|*', '*', true],
  ['***b|***', '*', true],
  ['a **|b**', '**', false],
])('knows the end of the marked words in %j for %j', (marked, mark, expected) => {
  // A run of three stars counts for either mark, while two stars are no match for a single one.
  // The star of a list item is cut off before the runs are counted.
  expect(isAtClosingMark(marked.replace('|', ''), marked.indexOf('|'), mark)).toBe(expected);
});
