/*
 * Checks which entries the context menu offers for a given text, selection and choice of items,
 * then what the link, bookmark and cut commands do to the text or the bookmark store. The tests
 * work on a rendered editor and build the entries straight from its state, so no menu is opened.
 */
import type { Editor } from '@tiptap/core';
import { expect, it, vi } from 'vitest';
import { useBookmarkStore } from '../../../store/useBookmarkStore';
import { renderEditor } from '../../editor/renderEditor';
import { removeLink, retargetLink } from '../linkCommands';
import { cutSelection } from './clipboardActions';
import { type MenuContext, menuSections } from './menuSections';

/**
 * Flattens the sections, so the expected labels show the order across sections but not their
 * captions.
 */
const entries = (editor: Editor, chosen: readonly string[] | null, more?: Partial<MenuContext>) =>
  menuSections({ editor, blockSelectActive: false, onToggleBlockSelect: () => {}, ...more }, chosen).flatMap(
    (section) => section.entries,
  );
const WORD = { from: 1, to: 4 };

// Labels come in the order of the menu, not of the choice: "deleteBlock, code, copy" gives copy,
// code, delete, and the unknown id matches nothing. A null choice means the defaults, an empty one
// an empty menu.
it.each([
  ['one', 2, null, '撤销 重做 剪切 复制 粘贴 无格式粘贴 全选 进入块多选'],
  ['one', WORD, ['deleteBlock', 'code', 'copy', 'unknown'], '复制 行内代码 删除当前块'],
  ['one', WORD, [], ''],
  ['one', 2, ['bold', 'heading1', 'callout', 'table'], ''],
  ['# one', 2, ['paragraph', 'heading2', 'copyBlock'], '转为标题 2 转为正文'],
  ['[one](https://example.com)', 2, ['link', 'bold'], '加粗 编辑链接 复制链接 移除链接'],
  ['| one |\n|---|', 5, ['table'], '下方插入行 右侧插入列 删除当前行 删除当前列 删除表格'],
])('in %j at %j offers of %j: %s', (content, selection, chosen, labels) => {
  const { editor } = renderEditor(content);
  editor.commands.setTextSelection(selection);
  expect(
    entries(editor, chosen)
      .map(({ label }) => label)
      .join(' '),
  ).toBe(labels);
});

// With the caret after "o", "1" and then "2" land there and give "o12ne". A link left selected
// would have lost its words to the "1".
it('leaves the caret in the words of a link that is removed or leads elsewhere', () => {
  const { editor, handle } = renderEditor('[one](https://a.b)');
  editor.commands.setTextSelection(2);
  retargetLink(editor, 'https://c.d');
  editor.commands.insertContent('1');
  removeLink(editor);
  editor.commands.insertContent('2');
  expect(handle.getMarkdown()).toBe('o12ne');
});

it.each([
  ['one two', WORD, 'one', 'one'],
  ['one  two', 2, 'one two', 'one two'],
  ['one\n\none two', { from: 6, to: 9 }, 'one', 'one two'],
  ['one\n\nhe is one', { from: 12, to: 15 }, 'one', 'he is one'],
  ['one two\n\n# one', { from: 1, to: 4 }, 'one', 'one two'],
  ['one\n\ntwo', { from: 4, to: 9 }, 'two', 'two'],
  ['![](images/a.png)', undefined, 'a.png', 'images/a.png'],
])('bookmarks %j at %j', (content, selection, label, anchorText) => {
  const { editor } = renderEditor(content);
  if (selection) editor.commands.setTextSelection(selection);
  else editor.commands.setNodeSelection(0);
  // The store outlives a case, and the match below also compares the length of the list, so
  // bookmarks of an earlier case would fail it.
  useBookmarkStore.getState().clearNoteBookmarks(7);
  entries(editor, ['bookmark'], { noteId: 7 })[0]?.run();
  expect(useBookmarkStore.getState().getBookmarks(7)).toMatchObject([{ label, anchorText }]);
});

it('offers no bookmark in a text that is no note, where nothing would list it', () => {
  const { editor } = renderEditor('one two');
  expect(entries(editor, ['bookmark'], { noteId: 'todo-description:7' })).toEqual([]);
});

it('cuts only what the clipboard has taken and is still selected', async () => {
  const write = vi.fn(async () => {});
  Object.assign(navigator, { clipboard: { write } });
  vi.stubGlobal('ClipboardItem', class {});
  const { editor } = renderEditor('one two');
  editor.commands.setTextSelection(WORD);
  write.mockRejectedValueOnce(new Error('refused'));
  await expect(cutSelection(editor)).rejects.toThrow('refused');

  // The selection moves while the copy is still awaited, so this cut must leave the text whole.
  // The cut after it finds " two" at 4 to 8 unchanged and deletes it.
  const overtaken = cutSelection(editor);
  editor.commands.setTextSelection({ from: 4, to: 8 });
  await overtaken;
  expect(editor.getText()).toBe('one two');

  await cutSelection(editor);
  expect(editor.getText()).toBe('one');
});
