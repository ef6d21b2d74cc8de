/*
 * Runs the editing of notes on short texts: requests that apply, requests that are refused, and
 * the previews that come with the changes. Expected refusals may be just a part of the message,
 * since `toThrow` looks for the text within it.
 */
import { expect, test } from 'vitest';
import { applyNoteEdits } from './applyNoteEdits';

/**
 * Without a second argument the key `replace` is there but `undefined`, which counts as a
 * deletion.
 */
const edit = (find: unknown, replace?: unknown) => ({ find, replace });

// An exact match wins: `a  b` with two blanks is found once, though a search with any spacing
// would find two places. Edits run in order, so `c` can be found after the first edit has written
// `b c`.
test.each([
  ['a piece', 'one two', { edits: [edit('two', '2')] }, 'one 2'],
  [
    'signs that a replacement pattern would expand',
    'cost',
    { edits: [edit('cost', "$& $' $$")] },
    "$& $' $$",
  ],
  ['a piece quoted with other spacing', 'x f(o)\n　bar y', { edits: [edit('f(o)  bar', '-')] }, 'x - y'],
  ['the exact piece before a similar one', 'a b, a  b', { edits: [edit('a  b', 'c')] }, 'a b, c'],
  ['what an earlier edit wrote', 'a', { edits: [edit('a', 'b c'), edit('c', 'd')] }, 'b d'],
  ['a deletion', 'a b', { edits: [edit(' b')] }, 'a'],
  ['an addition to a line', 'a', { append: ' b' }, 'a\n\n b'],
  ['an addition after a line break', 'a\n', { append: 'b' }, 'a\n\nb'],
  ['an addition after an empty line', 'a\n\n', { append: 'b' }, 'a\n\nb'],
  ['an addition to nothing', '', { append: 'b' }, 'b'],
  ['a new row of a table', '| a |\n| --- |\n', { append: '\n| b |\n| c |' }, '| a |\n| --- |\n| b |\n| c |'],
  ['a new table behind a table', '| a |\n', { append: '| b |\n| --- |' }, '| a |\n\n| b |\n| --- |'],
])('applies %s', (_, text, request, expected) => {
  expect(applyNoteEdits(text, request).content).toBe(expected);
});

test.each([
  [{ edits: [edit('aa')] }, '第 1 处修改的原文在笔记中出现了 2 次，请多带一些上下文使它唯一'],
  [{ edits: [edit('x\ty')] }, '第 1 处修改的原文在笔记中出现了 2 次'],
  [
    { edits: [edit('aaa'), edit('z'.repeat(61))] },
    `第 2 处修改的原文在笔记中找不到：「${'z'.repeat(60)}…」。`,
  ],
  [{ edits: [edit(' ')] }, '第 1 处修改缺少 find（要替换的原文）'],
  [{ edits: [null] }, '第 1 处修改缺少 find'],
  [{ edits: [edit('aaa', 5)] }, '第 1 处修改的 replace 必须是文本'],
  [{ edits: [{ find: 'aaa', replacement: 'b' }] }, '第 1 处修改缺少 replace'],
  [{ edits: 'aaa' }, 'edits 必须是数组'],
  [{ edits: Array(51).fill(edit('q')) }, '一次最多 50 处修改'],
  [{ edits: [], append: ' ' }, '没有要应用的修改'],
])('refusal %#', (request, message) => {
  // In this text `aa` stands at 0 and at 1, and overlapping places count. `x\ty` has no exact
  // match, but with any spacing it fits both `x y` and `x  y`.
  expect(() => applyNoteEdits('aaa x y x  y', request)).toThrow(message);
});

test('a change shows what stands around it, and only the beginning of a long text', () => {
  const text = `${'<'.repeat(50)}old${'>'.repeat(50)}`;
  // The addition is described after the edit has been applied, so its context is the last 40 of
  // the 50 closing signs. The replacement has 401 characters, one more than the preview shows.
  expect(applyNoteEdits(text, { edits: [edit('old', 'n'.repeat(401))], append: 'end' }).changes).toEqual([
    {
      before: 'old',
      after: `${'n'.repeat(400)}…`,
      contextBefore: '<'.repeat(40),
      contextAfter: '>'.repeat(40),
    },
    { before: '', after: 'end', contextBefore: '>'.repeat(40), contextAfter: '' },
  ]);
});
