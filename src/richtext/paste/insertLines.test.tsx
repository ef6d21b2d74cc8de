/*
 * Puts lines, words and table cells through cutting, copying, pasting, dragging and typing in a
 * rendered editor, and checks the Markdown, the clipboard text or the selection that comes out.
 * Documents are written as Markdown, and select finds places in them by their characters, where
 * "^" marks a caret and is deleted before the paste. pasteCut and paste hand HTML straight to the
 * view, so that the parsed slice decides, while press fires DOM events that share one clipboard in
 * memory. What is copied has to be serialized before its selection is deleted or moved.
 */
import { act, fireEvent } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { expect, it } from 'vitest';
import { renderEditor } from '../editor/renderEditor';
import { typeInto } from '../schema/testTyping';
import { dropLines } from './pasteLines';

/**
 * One heading and two paragraphs. Tests take hold of it by its first character and by "末。" at its
 * end.
 */
const CHAPTER = '## 乙\n\n文。\n\n末。';

/** From the start of the first words to the end of the others. */
function select({ state, commands }: Editor, first: string, last = first): void {
  const range = { from: 0, to: 0 };
  // Nodes other than text have no text and count as empty, so they match nothing. The walk isn't
  // stopped at a match: where several text nodes contain the words, the last one counts, and
  // within it the first occurrence.
  state.doc.descendants(({ text = '' }, position) => {
    if (text.includes(first)) range.from = position + text.indexOf(first);
    if (text.includes(last)) range.to = position + text.indexOf(last) + last.length;
  });
  commands.setTextSelection(range);
}

/**
 * Cuts the selection and pastes it again, by default where it was cut. With place, the caret is
 * moved in between, when the lines are already gone, so positions have to be looked up anew there.
 */
function pasteCut(editor: Editor, place?: () => void): void {
  const { view } = editor;
  const { dom } = view.serializeForClipboard(view.state.selection.content());
  // ProseMirror marks the transaction of a real cut like this. No cut event is fired here, so the
  // mark has to be set by hand.
  view.dispatch(view.state.tr.deleteSelection().setMeta('uiEvent', 'cut'));
  place?.();
  paste(editor, dom.innerHTML);
}

function paste({ view }: Editor, html: string): void {
  // Without clipboard data handleEditorPaste returns false at once, and the paste is left to the
  // handlers that work on the parsed slice, such as putBackCut and pasteLines.
  const event = Object.assign(new Event('paste'), { clipboardData: null });
  act(() => void view.pasteHTML(html, event));
}

/** The lines go to "^", and leave an empty one where they were. */
it.each([
  [CHAPTER, '^丁', `${CHAPTER}\n\n丁`],
  [CHAPTER, '# ^丁', `${CHAPTER}\n\n# 丁`],
  [CHAPTER, '丁^', `丁\n\n${CHAPTER}`],
  [CHAPTER, '- ^丁\n- 戊', `${CHAPTER}\n\n- 丁\n- 戊`],
  [CHAPTER, '1. 丁^\n2. 戊', `1. 丁\n\n${CHAPTER}\n\n2. 戊`],
  [CHAPTER, '> ^丁', '> ## 乙\n>\n> 文。\n>\n> 末。\n>\n> 丁'],
  [CHAPTER, '```\n^丁\n```', `${CHAPTER}\n\n\`\`\`\n丁\n\`\`\``],
  ['乙\n\n末。', '丁^', '丁乙\n\n末。'],
  ['乙\n\n末。', '# 丁^', '# 丁\n\n乙\n\n末。'],
  ['乙\n\n末。', '> [!tip] ^丁', '> [!tip] 乙\n>\n> 末。\n>\n> 丁'],
  ['- 乙\n- 末。', '- ^丁', '- 乙\n- 末。\n- 丁'],
  ['1. 乙\n2. 末。', '- [x] 丁\n- [ ] ^', '- [x] 丁\n- [ ] 乙\n- [ ] 末。'],
  ['- [x] 乙\n- [ ] 末。', '- 丁^', '- 丁\n- [x] 乙\n- [ ] 末。'],
  ['> 乙\n>\n> 末。', '1. 丁^\n2. 戊', '1. 丁\n   > 乙\n   >\n   > 末。\n2. 戊'],
  ['# 乙\n\n| a |\n| --- |\n| 末。 |', '# ^丁', '# 乙\n\n| a |\n| --- |\n| 末。 |\n\n\n# 丁'],
])('keeps the lines of %j apart from the one at %j', (lines, target, expected) => {
  // The rule parts the lines that are cut from the place they go to, so that neither runs into the
  // other.
  const { editor, handle } = renderEditor(`${lines}\n\n---\n\n${target}`);
  select(editor, '乙', '末。');
  // Deleting the selected "^" leaves the caret exactly where it stood.
  pasteCut(editor, () => {
    select(editor, '^');
    editor.commands.deleteSelection();
  });
  // Only what follows the first rule is compared. The empty line that the cut leaves above it
  // doesn't count, and further rules would be joined in again.
  expect(handle.getMarkdown().split('---\n\n').slice(1).join('---\n\n').trimEnd()).toBe(expected);
});

it.each([
  ['乙', '文'],
  ['文', '末。'],
  ['。', '末'],
])('joins a text again that was cut from "%s" to "%s" and is pasted back', (first, last) => {
  const content = `${CHAPTER}\n\n## 丁`;
  const { editor, handle } = renderEditor(content);
  select(editor, first, last);
  pasteCut(editor);
  expect(handle.getMarkdown()).toBe(content);
});

/** The selection ends at the start of the next line, as by Shift+Down. */
it.each([
  ['乙\n\n末\n\n丁^', '末\n\n丁\n\n乙\n\n乙'],
  ['乙\n末\n丁^\n戊', '末\n丁\n乙\n乙\n戊'],
  ['乙\n末\n^丁', '末\n乙\n乙\n丁'],
  ['乙\n\n末\n\n- 丁\n- ^戊', '末\n\n- 丁\n- 乙\n- 乙\n- 戊'],
  ['乙\n\n- 末\n- 丁^', '- 末\n- 丁\n- 乙\n- 乙'],
  ['- 乙\n- 末\n\n字\n\n1. 丁^\n2. 戊', '- 末\n\n字\n\n1. 丁\n2. 乙\n3. 乙\n4. 戊'],
  ['1. 乙\n2. 末\n\n字\n\n- [x] 丁^\n- [ ] 戊', '1. 末\n\n字\n\n- [x] 丁\n- [ ] 乙\n- [ ] 乙\n- [ ] 戊'],
  ['> [!tip] 甲\n>\n> 乙\n>\n> 末\n>\n> ^丁', '> [!tip] 甲\n>\n> 末\n>\n> 乙\n>\n> 乙\n>\n> 丁'],
  ['> [!tip] 甲\n>\n> 乙\n\n末\n\n> ^丁', '> [!tip] 甲\n\n末\n\n> 乙\n>\n> 乙\n>\n> 丁'],
  ['- 乙\n- 末\n\n| 丁^ |\n| --- |', '- 末\n\n| 丁<br>乙<br>乙 |\n| --- |'],
])('pastes the first line of %j twice at "^" as a line of its own', (content, expected) => {
  const { editor, handle } = renderEditor(content);
  select(editor, '乙', '末');
  const { from, to } = editor.state.selection;
  // "末" is one character, so one less ends the selection right in front of it: the break after "乙"
  // is in, and nothing of the next line.
  editor.commands.setTextSelection({ from, to: to - 1 });
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
  // Unlike in pasteCut, this deletion isn't marked as a cut.
  editor.commands.deleteSelection();
  select(editor, '^');
  editor.commands.deleteSelection();
  // The second paste starts from where the first one left the caret. It has to give another line
  // below, not run into the first or go a level deeper.
  for (let count = 0; count < 2; count++) paste(editor, dom.innerHTML);
  expect(handle.getMarkdown()).toBe(expected);
});

/** From "乙" up to the start of "末". */
it.each([
  '- 甲\n  - 乙\n- 末\n- 丁',
  '- [x] 甲\n  - [x] 乙\n- [ ] 丙\n- [x] 末',
  '甲\n\n乙\n\n1. 丙\n2. 末\n3. 丁',
  '甲\n\n1. 乙\n2. 丙\n\n末',
  '> [!tip] 甲\n>\n> 乙\n\n末\n\n丁',
  '甲\n\n乙\n\n> [!tip] 丙\n>\n> 末',
  '甲\n\n乙\n\n```\n丙\n末\n```',
])('puts lines of %j back where they were just cut, as they stood', (content) => {
  const { editor, handle } = renderEditor(content);
  select(editor, '乙', '末');
  const { from, to } = editor.state.selection;
  editor.commands.setTextSelection({ from, to: to - 1 });
  pasteCut(editor);
  expect(handle.getMarkdown()).toBe(content);
  // One step back takes away the paste alone. The cut stays done, so "乙" is not in the text.
  editor.commands.undo();
  expect(handle.getMarkdown()).not.toContain('乙');
});

/** By the keys, with a clipboard. */
function press({ view }: Editor, types: readonly ('cut' | 'copy' | 'paste')[]): void {
  // Outlives the single events: what a cut or copy writes is there for each paste after it.
  const clipboard = new Map<string, string>();
  const clipboardData = {
    files: [],
    items: [],
    clearData: () => clipboard.clear(),
    setData: (type: string, text: string) => clipboard.set(type, text),
    // A real DataTransfer also answers with an empty string for a type it doesn't hold.
    getData: (type: string) => clipboard.get(type) ?? '',
  };
  for (const type of types) act(() => void fireEvent[type](view.dom, { clipboardData }));
}

/** From "乙" up to the start of "末", or to the end of "终". */
function selectLines(editor: Editor): void {
  const isUpToNext = editor.state.doc.textContent.includes('末');
  select(editor, '乙', isUpToNext ? '末' : '终');
  const { from, to } = editor.state.selection;
  // With "末" one is taken off, which ends the selection in front of it. With "终" nothing is, and
  // the selection ends behind the word, without the start of a next line.
  editor.commands.setTextSelection({ from, to: to - Number(isUpToNext) });
}

it.each([
  ['- 乙\n  - 丙\n- 末', '- 乙\n  - 丙\n- 乙\n  - 丙\n- 末'],
  ['- 乙\n  - 终\n- 丁', '- 乙\n  - 终\n- 乙\n  - 终\n- 丁'],
  ['- 甲\n- 乙\n- 丙\n  - 终\n- 丁', '- 甲\n- 乙\n- 丙\n  - 终\n- 乙\n- 丙\n  - 终\n- 丁'],
  ['> [!tip] 乙\n\n末', '> [!tip] 乙\n\n> [!tip] 乙\n\n末'],
  ['乙\n\n> 丙\n\n末', '乙\n\n> 丙\n\n乙\n\n> 丙\n\n末'],
  ['乙\n\n```\n丙\n```\n\n末', '乙\n\n```\n丙\n```\n\n乙\n\n```\n丙\n```\n\n末'],
])('doubles lines of %j that are cut and pasted twice', (content, expected) => {
  const { editor, handle } = renderEditor(content);
  selectLines(editor);
  // The first paste makes up for the cut and the second one adds the copy, so the lines are there
  // twice and not three times.
  press(editor, ['cut', 'paste', 'paste']);
  // Runs of empty lines are evened out, as only the order and the form of the lines matter here.
  expect(handle.getMarkdown().replace(/\n{3,}/g, '\n\n')).toBe(expected);
});

it.each([
  '乙\n\n---\n\n末',
  '乙\n\n![](images/a.png)\n\n末',
  '乙\n\n```\n丙\n```\n\n末',
  '乙\n\n| 丙 |\n| --- |\n| 丁 |\n\n末',
  '- 乙\n\n  ```\n  丙\n  ```\n- 末',
])('leaves a line of its own for what is typed behind lines of %j that were cut and put back', (content) => {
  const { editor } = renderEditor(content);
  selectLines(editor);
  press(editor, ['cut', 'paste']);
  typeInto(editor, '字');
  // The whole textblock at the caret has to be the typed character. Had the caret stayed in the
  // code, a cell or the item's text, other words would stand beside it.
  expect(editor.state.selection.$from.parent.textContent).toBe('字');
});

it.each([
  '> 乙\n>\n> 丙\n\n末',
  '> [!tip] 乙\n\n末',
  '> [!tip] 甲\n>\n> - 乙\n> - 终\n\n丁',
  '- 乙\n- 终\n\n1. 丙\n2. 丁',
])('leaves %j as it stands where lines are copied and pasted over themselves', (content) => {
  const { editor, handle } = renderEditor(content);
  selectLines(editor);
  press(editor, ['copy', 'paste']);
  // Behind a callout one goes on in an empty line.
  expect(handle.getMarkdown().replace(/\n{3,}/g, '\n\n')).toBe(content);
});

it('takes what a page makes of the words that were just cut', () => {
  const { editor, handle } = renderEditor('甲\n\n乙\n\n末');
  select(editor, '甲', '乙');
  editor.view.dispatch(editor.state.tr.deleteSelection().setMeta('uiEvent', 'cut'));
  // The same words as were cut, but in a list. Outside code, handlePaste asks putBackCut only for
  // HTML that was copied from the editor, so here the list has to win over the remembered
  // paragraphs.
  paste(editor, '<ul><li>甲</li><li>乙</li></ul>');
  expect(handle.getMarkdown()).toBe('- 甲\n- 乙\n\n末');
});

it.each([
  ['from', /\n```\n乙\n```\n\n+丁$/],
  ['to', /\n\n丁\n\n```\n乙\n```\n*$/],
] as const)(
  'leaves a line what it is where a copied line of code comes to its edge: %s',
  (side, expected) => {
    const { editor, handle } = renderEditor('```\n乙\n末\n```\n\n丁');
    // With its break this is a whole line of code. joinWords leaves such a line its form at the
    // edge of a paragraph, where a word without the break would become part of the text.
    select(editor, '乙\n');
    const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
    select(editor, '丁');
    // A single position makes a caret, in front of "丁" for "from" and behind it for "to".
    editor.commands.setTextSelection(editor.state.selection[side]);
    paste(editor, dom.innerHTML);
    expect(handle.getMarkdown()).toMatch(expected);
  },
);

it('moves a dragged chapter whole', () => {
  const { editor, handle } = renderEditor(`# 甲\n\n${CHAPTER}\n\n## 丁`);
  const { view } = editor;
  select(editor, '乙', '末。');
  const slice = view.state.selection.content();
  // Set by hand, as the view does when a drag begins.
  view.dragging = { slice, move: true };
  // Position 1 is inside the first heading, in front of "甲", so the chapter has to go above that
  // heading and not into it.
  expect(dropLines(view, slice, 1, true)).toBe(true);
  expect(handle.getMarkdown()).toBe(`${CHAPTER}\n\n# 甲\n\n## 丁`);
  // The moved lines stay selected. The space stands for each border between blocks.
  const { from, to } = view.state.selection;
  expect(view.state.doc.textBetween(from, to, ' ')).toBe('乙 文。 末。');
});

const TIP = '> [!tip] 甲乙\n>\n> 丙\n\n丁';

// The tag is part of the first line's text but hidden. A selection over several blocks that begins
// right behind it, at "甲", takes it along through takeTagAlong, and one from "乙" on doesn't. The
// copied text shows the tag as its icon.
it.each([
  ['[!tip] 甲', '乙', '甲乙'],
  ['乙', '丙', '> 乙\n>\n> 丙'],
  ['甲', '丙', '> 💡 甲乙\n>\n> 丙'],
  ['甲', '丁', TIP.replace('[!tip]', '💡')],
])('copies of a callout what is selected from "%s" to "%s", and takes it back', (first, last, copied) => {
  const { editor, handle } = renderEditor(TIP);
  select(editor, first, last);
  expect(editor.view.serializeForClipboard(editor.state.selection.content()).text).toBe(copied);
  pasteCut(editor);
  expect(handle.getMarkdown()).toBe(TIP);
});

it('puts cells that were cut back into their place, and not over those beside them', () => {
  const table = '| a | b | c |\n| --- | --- | --- |\n| 1 | 2 | 3 |';
  const { editor, handle } = renderEditor(table);
  const cells: number[] = [];
  // The void is needed: descendants doesn't go into a node for which false is returned, and the
  // expression is false for the table itself.
  editor.state.doc.descendants(
    ({ type }, position) => void (type.name === 'tableCell' && cells.push(position)),
  );
  // The cells "1" and "2", as those of the header row have another type. "3" is the one beside
  // them that must stay.
  const [anchorCell = 0, headCell = 0] = cells;
  editor.commands.setCellSelection({ anchorCell, headCell });
  pasteCut(editor);
  expect(handle.getMarkdown()).toBe(table);
});

it('puts rows that are pasted once more below the first ones', () => {
  const { editor, handle } = renderEditor('| a | b |\n| --- | --- |\n| 1 | 2 |\n| 3 | 4 |');
  const cells: number[] = [];
  editor.state.doc.descendants(
    ({ type }, position) => void (type.name === 'tableCell' && cells.push(position)),
  );
  const [anchorCell = 0, headCell = 0, below = 0] = cells;
  editor.commands.setCellSelection({ anchorCell, headCell });
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
  // One step into the cell and one into its paragraph put the caret in front of "3".
  editor.commands.setTextSelection(below + 2);
  // The first paste takes the place of the row "3 | 4", and the second one has to add a row below
  // instead of writing over it again.
  for (let count = 0; count < 2; count++) paste(editor, dom.innerHTML);
  expect(handle.getMarkdown()).toBe('| a | b |\n| --- | --- |\n| 1 | 2 |\n| 1 | 2 |\n| 1 | 2 |');
});

it('takes the place of whole lines with what is typed, and leaves the next one its tick', () => {
  const { editor, handle } = renderEditor('- [ ] 甲\n- [ ] 乙\n- [x] 丙');
  select(editor, '乙', '丙');
  const { from, to } = editor.state.selection;
  editor.commands.setTextSelection({ from, to: to - 1 });
  // In a browser, too, the key goes down before its text arrives.
  act(() => void fireEvent.keyDown(editor.view.dom, { key: '字' }));
  typeInto(editor, '字');
  expect(handle.getMarkdown()).toBe('- [ ] 甲\n- [ ] 字\n- [x] 丙');
});

/** From the start of the first words to the start of the last ones. */
it.each([
  ['甲\n\n![](images/a.png)\n\n丙', '甲', '字丙'],
  ['```\n甲\n```\n\n丙', '甲', '```\n字\n```\n\n丙'],
  ['- [ ] 甲\n- [x] 丙', '甲', '- [ ] 字\n- [x] 丙'],
])('puts a pasted word in the place of the lines above the last one of %j', (text, first, expected) => {
  const { editor, handle } = renderEditor(text);
  select(editor, first, '丙');
  const { from, to } = editor.state.selection;
  editor.commands.setTextSelection({ from, to: to - 1 });
  act(() => void editor.view.pasteText('字', Object.assign(new Event('paste'), { clipboardData: null })));
  expect(handle.getMarkdown()).toBe(expected);
});
