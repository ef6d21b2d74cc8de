import { expect, test } from 'vitest';
import { contentHash, previewRewrite } from './noteEdits';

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

test('the hash stays what saved cards hold', () => {
  expect(contentHash(null)).toBe('da39a3ee5e6b4b0d3255bfef95601890afd80709');
});
