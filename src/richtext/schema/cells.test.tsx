/*
 * Checks that table cells stay one line of Markdown, whatever is pasted into them or asked of
 * them. The cases paste HTML or Markdown, or run block commands with the caret in a cell, and then
 * read the note back through getMarkdown. Blocks that a cell can't hold have to come out as words
 * joined by line break tags, or be refused.
 */
import { act } from '@testing-library/react';
import type { ChainedCommands } from '@tiptap/core';
import { expect, it } from 'vitest';
import { insertCallout } from '../blocks/insertCallout';
import { renderEditor } from '../editor/renderEditor';

/** What the note shows at once is what it shows when it is opened again. */
it.each([
  ['<ul><li>甲</li><li>乙</li></ul>', '- 甲<br>- 乙'],
  [
    '<ul><li><input type="checkbox" checked>甲</li><li><input type="checkbox">乙</li></ul>',
    '[x] 甲<br>[ ] 乙',
  ],
  ['<h3>甲</h3><blockquote><p>乙</p></blockquote>', '甲<br>乙'],
  ['<pre><code>甲 {\n  乙\n}</code></pre>', '`甲 {`<br>`  乙`<br>`}`'],
])('keeps a pasted table whole whose cell holds %s', (content, line) => {
  const { editor, handle } = renderEditor('');
  const table = `<table><tr><th>头</th><th>二</th></tr><tr><td>${content}</td><td>末</td></tr></table>`;
  // Given an event, pasteHTML doesn't have to construct a ClipboardEvent itself.
  act(() => void editor.view.pasteHTML(table, Object.assign(new Event('paste'), { clipboardData: null })));
  expect(handle.getMarkdown().trimEnd()).toBe(`| 头 | 二 |\n| --- | --- |\n| ${line} | 末 |`);
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size - 8));
  act(() => void editor.view.pasteHTML(content, Object.assign(new Event('paste'), { clipboardData: null })));
  // Header, delimiter and one body row make three lines. Pasting the same content straight into
  // the table must not add another.
  expect(handle.getMarkdown().trimEnd().split('\n')).toHaveLength(3);
});

it('keeps a picture that is pasted into a cell below a line', () => {
  const { editor, handle } = renderEditor('| 头 |\n| --- |\n| 甲 |');
  act(() => void editor.commands.setTextSelection(editor.state.doc.content.size));
  // The mode marks the text as Markdown, so the rule and the picture arrive as blocks rather than
  // as typed signs.
  const flavours: Record<string, string> = {
    'text/plain': '乙\n\n---\n\n![](images/b.png)',
    'vscode-editor-data': '{"mode":"markdown"}',
  };
  const clipboardData = { getData: (type: string) => flavours[type] ?? '', items: [], files: [] };
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData });
  act(() => void editor.view.dom.dispatchEvent(event));
  // The rule is left as its three dashes, while the picture remains a picture on a line of its
  // own.
  expect(handle.getMarkdown()).toContain('---<br>![](images/b.png)');
});

it.each<[string, (chain: ChainedCommands) => ChainedCommands]>([
  ['list', (chain) => chain.toggleBulletList()],
  ['task', (chain) => chain.toggleTaskList()],
  ['heading', (chain) => chain.toggleHeading({ level: 2 })],
  ['quote', (chain) => chain.toggleBlockquote()],
  ['code', (chain) => chain.toggleCodeBlock()],
])('makes no %s in a cell, and leaves the table as it is', (_what, change) => {
  const text = '| 头 | 二 |\n| --- | --- |\n| 甲 | 乙 |';
  const { editor, handle } = renderEditor(text);
  // Counted from the start of the table at 0, position 6 still lies in the first header cell.
  act(() => void change(editor.chain().setTextSelection(6)).run());
  expect(handle.getMarkdown()).toBe(text);
  act(() => void insertCallout(editor));
  // Unlike the commands above, a callout isn't refused: it goes below the table, which stays as it
  // was.
  expect(handle.getMarkdown().startsWith(`${text}\n\n> [!note]`)).toBe(true);
});
