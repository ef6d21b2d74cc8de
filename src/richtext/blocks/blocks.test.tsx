/*
 * Tests the functions that act on whole blocks, by calling them on a rendered editor and reading
 * its text or Markdown. Some take a list of blocks from `topLevelBlocks`, others work from the
 * selection that `select` makes. The last test goes through the block mode itself, with its
 * buttons and keys.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { expect, it, vi } from 'vitest';
import { readBytes } from '../../utils/media/readBytes';
import { renderEditor } from '../editor/renderEditor';
import { copyBlocks, deleteBlocks, duplicateBlocks } from './chosenBlocks';
import { deleteCurrentBlock, duplicateCurrentBlock } from './currentBlock';
import { insertCallout } from './insertCallout';
import { moveTopLevelBlocks, topLevelBlocks } from './topLevelBlocks';

/**
 * One letter to a paragraph, so that `textContent` spells the order of the blocks.
 */
const LETTERS = 'a\n\nb\n\nc\n\nd';
/**
 * Keeps the order of the letters asked for, not that of the document. Tests can thus pass blocks
 * in the wrong order on purpose, as with `db` or `ca`.
 */
const blocksOf = ({ state }: Editor, letters: string) =>
  [...letters].flatMap((letter) =>
    topLevelBlocks(state.doc).filter(({ node }) => node.textContent === letter),
  );

/** From the first of the words to the last. */
function select(editor: Editor, first: string, last = first): void {
  const range = { from: 0, to: 0 };
  // In `x**one**y` the bold word is a text node of its own at 2, so the selection runs from 2 to
  // 5.
  editor.state.doc.descendants(({ text = '' }, position) => {
    if (text.includes(first)) range.from = position + text.indexOf(first);
    if (text.includes(last)) range.to = position + text.indexOf(last) + last.length;
  });
  editor.commands.setTextSelection(range);
}

// The index counts among the shown blocks that stay: with `a` taken out, 2 lies between c and d.
// An index of 99 means the end. A block that is not shown keeps its place: b stays second when d
// goes to the front of a, c and d.
it.each([
  ['abcd', 'a', 2, 'bcad'],
  ['abcd', 'db', 0, 'bdac'],
  ['abcd', 'bd', 1, 'abcd'],
  ['abcd', 'a', 99, 'bcda'],
  ['acd', 'd', 0, 'dbac'],
])('of the shown blocks %s moves %s to %i, in one undo step', (shown, moving, dropIndex, order) => {
  const { editor } = renderEditor(LETTERS);
  const ids = blocksOf(editor, moving).map(({ id }) => id);
  expect(moveTopLevelBlocks(editor, blocksOf(editor, shown), ids, dropIndex)).toBe(order !== 'abcd');
  expect(editor.state.doc.textContent).toBe(order);
  editor.commands.undo();
  expect(editor.state.doc.textContent).toBe('abcd');
});

// The ranges are all read before the change. Deleting a, which takes up 0 to 3, shifts c from 6 to
// 3, and the function has to allow for that.
it.each([
  [duplicateBlocks, 'ca', 'a\n\na\n\nb\n\nc\n\nc\n\nd'],
  [deleteBlocks, 'ac', 'b\n\nd'],
  [deleteBlocks, 'abcd', ''],
])('%o changes the blocks %s', (change, letters, markdown) => {
  const { editor, handle } = renderEditor(LETTERS);
  change(editor, blocksOf(editor, letters));
  expect(handle.getMarkdown().trim()).toBe(markdown);
});

it.each([
  ['# a\n\n- [x] b\n- [ ] c\n\n| d |\n| --- |', '<h1'],
  ['```\na\n\nb\n```', '<pre'],
])('copies %j in the order of the document, with its formats', async (content, tag) => {
  const copied: Record<string, Blob>[] = [];
  // A `function`, since an arrow function cannot be called with `new`. It records the forms that
  // would go to the clipboard.
  vi.stubGlobal('ClipboardItem', function Item(forms: Record<string, Blob>) {
    copied.push(forms);
  });
  Object.assign(navigator, { clipboard: { write: vi.fn() } });
  const { editor } = renderEditor(content);
  // Handed over in reverse, so that only sorting by position gives the expected text.
  await copyBlocks(editor, topLevelBlocks(editor.state.doc).reverse());
  vi.unstubAllGlobals();
  const read = (type: string) =>
    readBytes(copied[0]?.[type] as Blob).then((bytes) => new TextDecoder().decode(bytes));
  // A code block is copied as its bare code, so the fences are taken off the expected text. The
  // other text has none and must come back whole as Markdown.
  expect(await read('text/plain')).toBe(content.replace(/^```\n|\n```$/g, ''));
  expect(await read('text/html')).toContain(tag);
});

// The current block is the innermost one: a paragraph is doubled within its quote, and a list
// loses one item. A callout made from part of a paragraph splits the rest off on both sides.
it.each([
  [duplicateCurrentBlock, '> one\n>\n> two', '> one\n>\n> one\n>\n> two'],
  [deleteCurrentBlock, '- one\n- two', '- two'],
  [deleteCurrentBlock, 'one', ''],
  [insertCallout, 'x**one**y', 'x\n\n> [!note] **one**\n\ny'],
  [insertCallout, 'one\n\nend', '> [!note] one\n\nend'],
])('%o acts on the selection in %j', (act, content, markdown) => {
  const { editor, handle } = renderEditor(content);
  select(editor, 'one');
  act(editor);
  expect(handle.getMarkdown().trim()).toBe(markdown);
});

it.each([
  ['one\n\ntwo\n\nend', '> [!note] one\n>\n> two\n\nend'],
  ['- one\n- two', '> [!note]\n>\n> - one\n> - two'],
])('takes several blocks of %j into a callout', (content, markdown) => {
  const { editor, handle } = renderEditor(content);
  select(editor, 'one', 'two');
  insertCallout(editor);
  expect(handle.getMarkdown().replace(/ +$/gm, '').trim()).toBe(markdown);
});

it('deletes chosen blocks by a key in the text, and not by one that is meant for a dialog over it', () => {
  // jsdom lays nothing out and would report every block as empty, so each element is given a size.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 9, 9));
  const { editor, handle } = renderEditor(LETTERS);
  act(() => handle.toggleBlockSelect());
  fireEvent.click(screen.getAllByLabelText('选择块')[1] as HTMLElement);
  const dialog = document.body.appendChild(document.createElement('div'));
  dialog.className = 'MuiModal-root';
  // The order matters. Had Escape in the dialog ended the mode, the choice would be gone and the
  // last Backspace would not delete b.
  for (const [target, key, left] of [
    [dialog, 'Backspace', 'abcd'],
    [dialog, 'Escape', 'abcd'],
    [editor.view.dom, 'Backspace', 'acd'],
  ] as const) {
    fireEvent.keyDown(target, { key });
    expect(editor.state.doc.textContent).toBe(left);
  }
  dialog.remove();
});
