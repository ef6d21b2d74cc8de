/*
 * Pins down how a rewrite is split into changes for a card, from two-line texts up to one of 3000
 * paragraphs, and that the content hash keeps its form.
 */
import { expect, test } from 'vitest';
import { contentHash, previewRewrite } from './noteEdits';

// A replaced line counts twice, once as removed and once as added, hence 2 in the first case. In
// the second the added line is placed at the end, so nothing follows it.
test.each([
  ['a\nb\nc', 'a\nB\nc', 2, ['b', 'B', 'a', 'c']],
  ['a\na', 'a\na\na', 1, ['', 'a', 'a', '']],
  ['x\na', 'a', 1, ['x', '', '', 'a']],
])(
  'previews the rewrite of %j as %j',
  (old, fresh, changedLines, [before, after, contextBefore, contextAfter]) => {
    expect(previewRewrite(old, fresh)).toEqual({
      changedLines,
      changes: [{ before, after, contextBefore, contextAfter }],
    });
  },
);

test('shows each place that a rewrite changes, and a paragraph beside what takes its place', () => {
  const day = (name: string, account: string) => `${name}\n\n账号 ${account}`;
  const old = [day('一', '1'), day('二', '2'), day('三', '3')].join('\n\n');
  const { changes } = previewRewrite(old, old.replace('账号 1', '账号 7').replace('\n\n三\n\n账号 3', ''));
  expect(changes.map(({ before, after }) => [before, after])).toEqual([
    ['账号 1', '账号 7'],
    ['\n三\n\n账号 3', ''],
  ]);
});

test('hides no single change of a long text in the whole of it', () => {
  const old = Array.from({ length: 3000 }, (_, day) => `第 ${day} 天`).join('\n\n');
  const compare = (fresh: string) =>
    previewRewrite(old, fresh).changes.map(({ before, after }) => [before, after]);
  const fresh = old.replace('第 0 天', '头').replace('第 1500 天\n\n', '').replace('第 2999 天', '尾');
  expect(compare(fresh)).toEqual([
    ['第 0 天', '头'],
    ['第 1500 天\n', ''],
    ['第 2999 天', '尾'],
  ]);
  // The unchanged blank lines keep the paragraphs apart as changes of their own, so index 1234 is
  // day 1234.
  expect(compare(old.replaceAll('天', '日'))[1234]).toEqual(['第 1234 天', '第 1234 日']);
});

test('the hash stays what saved cards hold', () => {
  // Another algorithm or encoding would make cards that already wait look as if their notes had
  // changed.
  expect(contentHash(null)).toBe('da39a3ee5e6b4b0d3255bfef95601890afd80709');
});
