/*
 * Puts Markdown notes into a rendered editor, changes them by a command, a key, a cut or a
 * composition, and compares the Markdown that comes out. The signs "{" and "}" in a note mark the
 * selection; they are taken out before the change runs, so no expected text holds them. Every
 * change has the same shape, a function of the editor, which lets one table mix commands with
 * keys. The tests render an editor of their own and share no state. The last one reads no
 * Markdown: it asks whether a key press was left to the browser.
 */
import { act, fireEvent } from '@testing-library/react';
import type { ChainedCommands, Editor } from '@tiptap/core';
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';
import { selectTag } from '../extensions/calloutDecoration';
import { typeInto } from '../schema/testTyping';

/** From "{" to "}", or the caret at "}" alone. */
function open(content: string) {
  const rendered = renderEditor(content);
  const { editor } = rendered;
  const { view } = editor;
  // Answers the position at which the sign stood, or undefined where the content has none. The
  // sign is searched in the parsed document, so it must end up as text there. Each call reads
  // view.state anew, so the second search sees the document without the first sign.
  const take = (sign: string) => {
    let at: number | undefined;
    view.state.doc.descendants(({ text = '' }, position) => {
      if (text.includes(sign)) at = position + text.indexOf(sign);
    });
    if (at !== undefined) view.dispatch(view.state.tr.delete(at, at + 1));
    return at;
  };
  // The end goes first, while "{" still stands before it and counts as one position.
  const to = take('}') ?? 0;
  const from = take('{');
  // Taking "{" out moves the end back by one. In '{甲\n\n}乙' the signs are found at 1 and 5, and
  // the selection becomes 1 to 4, the very start of 乙.
  editor.commands.setTextSelection({ from: from ?? to, to: from === undefined ? to : to - 1 });
  return rendered;
}

const run = (change: (chain: ChainedCommands) => ChainedCommands) => (editor: Editor) =>
  change(editor.chain()).run();
const task = run((chain) => chain.toggleTaskList());
const heading = run((chain) => chain.toggleHeading({ level: 2 }));
const text = run((chain) => chain.setParagraph());
const quote = run((chain) => chain.toggleBlockquote());
const code = run((chain) => chain.toggleCodeBlock());
const plain = run((chain) => chain.clearFormat());
const bullet = run((chain) => chain.toggleBulletList());
const enter = ({ view }: Editor) => act(() => void fireEvent.keyDown(view.dom, { key: 'Enter' }));
const press =
  (key: string, shiftKey = false) =>
  ({ view }: Editor) =>
    act(() => {
      // fireEvent answers false once a handler has prevented the default. Only an unclaimed Delete
      // gets the fallback; after any other key, a change must come from the editor's own handlers.
      const isLeft = fireEvent.keyDown(view.dom, { key, shiftKey });
      // What the browser does itself.
      if (isLeft && key === 'Delete') view.dispatch(view.state.tr.deleteSelection());
    });
const compose = ({ view }: Editor) =>
  act(() => {
    fireEvent.compositionStart(view.dom);
    // Reads the state after compositionStart, so the text replaces whatever selection the handlers
    // of that event have left.
    view.dispatch(view.state.tr.insertText('字'));
    fireEvent.compositionEnd(view.dom);
  });
const cut = ({ view }: Editor) =>
  act(() => void fireEvent.cut(view.dom, { clipboardData: { clearData: () => {}, setData: () => {} } }));
const enterWithOthers = ({ view }: Editor) =>
  act(() => void fireEvent.keyDown(view.dom, { key: 'Enter', ctrlKey: true, altKey: true }));

/** Shift+Down selects a line up to the start of the next one. */
it.each([
  ['{甲\n\n}乙', task, '- [ ] 甲\n\n乙'],
  ['{甲\n}乙\n丙', task, '- [ ] 甲\n\n乙\n丙'],
  ['{甲\n\n}乙', heading, '## 甲\n\n乙'],
  ['{甲\n\n}乙', quote, '> 甲\n\n乙'],
  ['{甲\n\n}乙', code, '```\n甲\n```\n\n乙'],
  ['{甲\n\n\n\n}乙', code, '```\n甲\n```\n\n\n\n乙'],
  ['# {甲\n\n# }乙', text, '甲\n\n# 乙'],
  ['# {甲\n\n# }乙', plain, '甲\n\n# 乙'],
  ['> {甲\n>\n> }乙', quote, '甲\n\n> 乙'],
  ['- [x] 甲\n- [ ] {乙\n\n> 丙}', bullet, '- [x] 甲\n- 乙\n\n> 丙'],
  ['- [x] {甲\n- [ ] }乙', bullet, '- 甲\n- [ ] 乙'],
  ['- [x] {甲\n- [ ] 乙}\n- [x] 丙', bullet, '- 甲\n- 乙\n- [x] 丙'],
  ['- [x] 甲\n- [ ] {乙\n- [x] }丙', enter, '- [x] 甲\n- [ ] \n- [x] 丙'],
  ['甲{甲\n\n- 乙}乙\n- 丙', enter, '甲\n\n乙\n\n- 丙'],
  ['{甲\n\n}乙', enterWithOthers, '甲\n\n乙'],
  ['1. 甲\n2. {乙\n3. 丙}', enter, '1. 甲\n2.'],
  ['- {甲\n- 乙}\n\n丙', enter, '-\n\n丙'],
  ['- {甲\n- 乙}\n\n丙', press('Delete'), '-\n\n丙'],
  ['- {甲\n- 乙}\n\n丙', cut, '-\n\n丙'],
  ['- 甲\n- {乙\n  - 丙}\n- 丁', cut, '- 甲\n-\n- 丁'],
  ['- [ ] {[甲](app://todo/a)\n- [ ] 乙}\n\n丙', press('Delete'), '- [ ] \n\n丙'],
  ['- [ ] {[甲](app://todo/a)\n- [ ] 乙}\n\n丙', cut, '- [ ] \n\n丙'],
  ['- {甲\n- 乙}\n\n丙', compose, '- 字\n\n丙'],
  ['- {甲\n- 乙}', compose, '- 字'],
  ['**{甲**乙}丙', compose, '**字**丙'],
  ['> {甲\n\n```\n乙}\n丙\n```', compose, '> 字\n> 丙'],
  ['- [ ] {甲\n- [x] }乙', compose, '- [ ] 字\n- [x] 乙'],
  ['- [x] 甲\n  - [x] {乙\n- [x] 丙}\n- [x] 丁', press('Tab', true), '- [x] 甲\n- [x] 乙\n\n丙\n\n- [x] 丁'],
  [
    '- [x] 甲\n  - [x] 乙\n  - [x] {丙\n- [x] 丁}',
    press('Tab'),
    '- [x] 甲\n  - [x] 乙\n    - [x] 丙\n  - [x] 丁',
  ],
  ['- [x] 甲\n  - [x] {乙\n- [x] 丙}', bullet, '- [x] 甲\n  - 乙\n- 丙'],
  ['- 甲\n  - {乙\n- 丙}', bullet, '- 甲\n\n  乙\n\n丙'],
  ['> [!tip] 甲\n> {乙\n\n- [x] }丙', press('Delete'), '> [!tip] 甲\n\n- [x] 丙'],
  ['> [!tip] {甲\n>\n> - [x] }乙', press('Delete'), '> [!tip] \n>\n> - [x] 乙'],
  ['```\n甲\n{乙\n```\n\n}丙', press('Delete'), '```\n甲\n```\n\n丙'],
  ['甲\n{乙\n\n- [x] }丙', cut, '甲\n\n- [x] 丙'],
  ['> [!tip] {甲\n>\n> - [x] }乙', cut, '> [!tip] \n>\n> - [x] 乙'],
  ['```\n甲\n{乙\n```\n\n}丙', cut, '```\n甲\n\n```\n\n丙'],
  ['> [!tip] 甲\n>\n> - [x] {乙}\n> - [x] 丙', text, '> [!tip] 甲\n>\n> 乙\n>\n> - [x] 丙'],
])('changes of %j no line below the selected ones', (content, change, expected) => {
  const { editor, handle } = open(content);
  change(editor);
  // The whole note is compared, so the lines nobody selected count too: with '- [x] {甲\n- [ ]
  // 乙}\n- [x] 丙' made a bullet list, 丙 must still have its tick.
  expect(handle.getMarkdown()).toBe(expected);
});

// The caret stands right behind the tag. A task, heading, code or list made of 甲 stays in the
// callout below the tag, while a line that leaves the callout hands the tag on to 乙.
it.each([
  [task, '> [!tip]\n>\n> - [ ] 甲\n>\n> 乙'],
  [heading, '> [!tip]\n>\n> ## 甲\n>\n> 乙'],
  [code, '> [!tip]\n>\n> ```\n> 甲\n> ```\n>\n> 乙'],
  [quote, '甲\n\n> [!tip] 乙'],
  [text, '甲\n\n> [!tip] 乙'],
  [(editor: Editor) => typeInto(editor, '- '), '> [!tip]\n>\n> - 甲\n>\n> 乙'],
])('leaves a callout one whose first line becomes something else: %#', (change, expected) => {
  const { editor, handle } = open('> [!tip] }甲\n>\n> 乙');
  change(editor);
  // A tag alone in its line can be followed by a space, which is dropped here so that the expected
  // texts need none.
  expect(handle.getMarkdown().replace(/ +$/gm, '')).toBe(expected);
});

// A callout keeps its tag as long as one of its lines stays, as 丙 does in the last row. In the
// fourth row none stays, and the tag goes too, though the selection begins behind it.
it.each([
  ['{甲\n\n> [!tip] }乙\n> 丙', '> [!tip] 乙\n> 丙'],
  ['甲{\n\n> [!tip] }乙\n>\n> 丙', '甲乙\n\n> [!tip] 丙'],
  ['{甲\n\n> [!tip] 乙\n>\n> - }丙', '> [!tip] \n>\n> - 丙'],
  ['甲\n\n> [!tip] {乙\n>\n> 丙\n\n}丁', '甲\n\n丁'],
  ['> [!tip] {乙\n>\n> }丙', '> [!tip] 丙'],
])(
  'leaves what stays of a callout one, and nothing of a whole one, when the selection is deleted: %j',
  (content, expected) => {
    const { editor, handle } = open(content);
    selectTag(editor.view);
    editor.commands.deleteSelection();
    expect(handle.getMarkdown()).toBe(expected);
  },
);

// The 字 typed afterwards shows where Delete has left the caret: behind the tag of a callout, or at
// the seam where 甲 has joined 上.
it.each([
  ['上}\n\n> [!tip] 甲', '上\n\n> [!tip] 字甲'],
  ['上}\n\n1. 甲\n   1. 乙\n2. 丙', '上字甲\n\n1. 乙\n2. 丙'],
  ['上}\n\n- [x] 甲\n  - 乙\n- [ ] 丙', '上字甲\n\n- 乙\n- [ ] 丙'],
])(
  'keeps what stands below whole when Delete is pressed at the end of the line above: %j',
  (content, expected) => {
    const { editor, handle } = open(content);
    press('Delete')(editor);
    typeInto(editor, '字');
    expect(handle.getMarkdown()).toBe(expected);
  },
);

it('leaves an empty line where a whole table was deleted', () => {
  const { editor, handle } = open('| 甲 | 乙 |\n| --- | --- |\n| 丙 | 丁 |\n\n戊');
  const cells: number[] = [];
  // Collects the positions before the cells in document order, so the first and the last one span
  // the whole table.
  editor.state.doc.descendants(({ type }, position) => {
    if (/^table(?:Cell|Header)$/.test(type.name)) cells.push(position);
  });
  editor.commands.setCellSelection({ anchorCell: cells[0] ?? 0, headCell: cells.at(-1) });
  press('Backspace')(editor);
  typeInto(editor, '字');
  expect(handle.getMarkdown()).toBe('字\n\n戊');
});

it('leaves Shift+Delete to the browser, which cuts', () => {
  // The key is fired directly, since press would drop the answer and delete the selection itself.
  // True means that no handler prevented the default.
  const { editor } = open('- {甲\n- 乙}\n\n丙');
  expect(fireEvent.keyDown(editor.view.dom, { key: 'Delete', shiftKey: true })).toBe(true);
});
