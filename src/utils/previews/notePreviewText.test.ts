/*
 * Pins down what a note shows in short: the words or a count of the elements for a whiteboard, and
 * the stripped text for any other note. The scenes are built as JSON strings, since the preview
 * starts from stored content. The last test covers the cache that stands in front of it.
 */
import { expect, it } from 'vitest';
import { cachedNotePreview } from './cachedNotePreview';
import { notePreviewText } from './notePreviewText';

const scene = (...elements: object[]) => JSON.stringify({ elements });
const text = (content: string) => ({ type: 'text', text: content });

// At most 100 UTF-16 units stay: 90 x, a blank and 9 y. The emoji takes units 100 and 101, so it
// goes whole instead of being halved.
it.each([
  [
    scene(text('# 标题'), { type: 'rectangle' }, text(' '), text('**粗**'), {
      ...text('没了'),
      isDeleted: true,
    }),
    '标题 粗',
  ],
  [scene(text('x'.repeat(90)), text('y'.repeat(59))), `${'x'.repeat(90)} ${'y'.repeat(9)}`],
  [scene(text(`${'x'.repeat(99)}😀`)), 'x'.repeat(99)],
  [scene({ ...text('重\n要 wor\nds'), originalText: '重要 words' }), '重要 words'],
  [scene({ type: 'ellipse' }, text(''), { type: 'arrow' }), '画布笔记 · 3 个元素'],
  [scene({ type: 'ellipse', isDeleted: true }), '画布笔记'],
  ['{}', '画布笔记'],
  ['null', '画布笔记'],
  ['no scene', '画布笔记'],
  [null, '画布笔记'],
])('sums up the whiteboard %j', (content, whiteboard) => {
  expect(notePreviewText(content, 'whiteboard')).toEqual({ whiteboard });
});

it('gives the whole text of a Markdown note', () => {
  expect(notePreviewText(`# ${'长'.repeat(500)}`, undefined)).toEqual({ text: '长'.repeat(500) });
  expect(notePreviewText('---\ntag: 日记\n---\n正文', undefined)).toEqual({ text: '正文' });
});

// The content decides: a new title yields the very same object, a new content another one.
it('reads each version of a note once', () => {
  const note = { id: 1, title: 'a', content: '**x**' };
  const preview = cachedNotePreview(note);
  expect(cachedNotePreview({ ...note, title: 'b' })).toBe(preview);
  expect(cachedNotePreview({ ...note, content: 'y' })).toEqual({ text: 'y' });
});
