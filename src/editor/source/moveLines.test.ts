/*
 * Moves marked lines in by a step and out again, and compares text and selection at once by
 * writing both as one string with square brackets around what is selected.
 */
import { expect, it } from 'vitest';
import { insertAt } from '../../markdown/paste/place';
import { moveLines } from './moveLines';

it.each([
  ['one line', 'a\nb[c]\nd', 'a\n  b[c]\nd'],
  ['lines from their start, and not the one that is only reached', '[a\n\nb\n]c', '[  a\n\n  b\n]c'],
])('moves %s in and out again', (_what, marked, moved) => {
  // The end is one less because the opening bracket before it is taken out of the text as well.
  const place = (text: string) => ({ start: text.indexOf('['), end: text.indexOf(']') - 1 });
  const press = (text: string, isOut: boolean) => {
    const plain = text.replace(/[[\]]/g, '');
    const { selection, text: lines, ...edited } = moveLines(plain, place(text), isOut);
    const after = insertAt(edited, plain, lines);
    const selected = after.slice(selection.start, selection.end);
    return `${after.slice(0, selection.start)}[${selected}]${after.slice(selection.end)}`;
  };
  expect(press(marked, false)).toBe(moved);
  expect(press(moved, true)).toBe(marked);
  expect(press(marked, true)).toBe(marked);
});
