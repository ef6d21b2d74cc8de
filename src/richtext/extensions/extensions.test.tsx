/*
 * Runs the rich-text extensions in a rendered editor, mostly from Markdown to Markdown:
 * renderEditor loads a text, caretBefore or a command sets the selection, then keys, clicks or
 * transactions act on it, and handle.getMarkdown() tells what came of it. Where Markdown can't
 * show the outcome, the selection, the drawn DOM or the calls of a mock are compared. fireEvent
 * returns false once a handler has prevented the default, so false means that the editor took the
 * key, and true that it is left to the browser.
 */
import { act, fireEvent } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { Plugin, Selection } from '@tiptap/pm/state';
import { columnResizingPluginKey } from '@tiptap/pm/tables';
import { Decoration } from '@tiptap/pm/view';
import { expect, it, vi } from 'vitest';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';
import { applyOutsideContent } from '../editor/applyOutsideContent';
import { renderEditor } from '../editor/renderEditor';
import { typeInto } from '../schema/testTyping';
import { blockDecorations } from './blockDecorations';

const texts = ({ view }: Editor, selector: string) =>
  [...view.dom.querySelectorAll(selector)].map(({ textContent }) => textContent);

/**
 * The walk doesn't stop at a hit, so the last text that holds the word wins: "7" leads to "quote
 * 17", not to "quote 7". A word that isn't found leaves the caret where it was, without an error.
 */
function caretBefore(editor: Editor, word: string): void {
  editor.state.doc.descendants(({ text }, position) => {
    if (text?.includes(word)) editor.commands.setTextSelection(position + text.indexOf(word));
  });
}

// The key must be taken even where nothing changes, as with Tab in the first item of a list, which
// has no item before it to go under. In the last case the third line break makes an empty
// paragraph above the heading. Backspace removes that paragraph whole, and the heading stays a
// heading.
it.each([
  ['ab', 'b', { key: 'Tab' }, 'a  b'],
  ['- a\n- b', 'a', { key: 'Tab' }, '- a\n- b'],
  ['- a\n- b', 'b', { key: 'Tab' }, '- a\n  - b'],
  ['- [ ] a\n  - b\n  - c', 'c', { key: 'Tab' }, '- [ ] a\n  - b\n    - c'],
  ['- a\n  - b', 'b', { key: 'Tab', shiftKey: true }, '- a\n- b'],
  ['> [!tip] a', 'a', { key: 'Backspace' }, '> a'],
  ['> [!tip]- a', 'a', { key: 'Backspace' }, '> a'],
  ['a\n\n\n# b', 'b', { key: 'Backspace' }, 'a\n\n# b'],
])('in %j before %j the key %j', (content, word, key, expected) => {
  const { editor, handle } = renderEditor(content);
  caretBefore(editor, word);
  expect(fireEvent.keyDown(editor.view.dom, key)).toBe(false);
  expect(handle.getMarkdown()).toBe(expected);
});

// Selection.atStart finds the first place for a caret, in front of the text "[!tip] ". The letter
// must still land behind it, since a line that began with "x[!tip]" would no longer begin with a
// tag.
it('writes behind the tag of a callout with which a note begins', () => {
  const { editor, handle } = renderEditor('> [!tip] a');
  editor.view.dispatch(editor.state.tr.setSelection(Selection.atStart(editor.state.doc)));
  typeInto(editor, 'x');
  expect(handle.getMarkdown()).toBe('> [!tip] xa');
});

// Lines with text get two spaces, also within a callout or a code block, while blank lines get
// none. In the last text only the paragraph moves: list items and table rows that are selected
// along with it stay as they are.
it.each([
  ['a\nb\n\n\nc', '  a\n  b\n\n\n  c'],
  ['> [!tip] a\n> b', '> [!tip]   a\n>   b'],
  ['```\na\n\n\tb\n```', '```\n  a\n\n  \tb\n```'],
  ['a\n\n- b\n- c\n\n| d |\n| --- |\n| e |', '  a\n\n- b\n- c\n\n| d |\n| --- |\n| e |'],
])('moves the selected lines of %j by Tab, and back by Shift+Tab or one undo', (content, moved) => {
  const { editor, handle } = renderEditor(content);
  const press = (shiftKey: boolean) => fireEvent.keyDown(editor.view.dom, { key: 'Tab', shiftKey });
  editor.commands.selectAll();
  press(false);
  expect(handle.getMarkdown()).toBe(moved);
  press(true);
  expect(handle.getMarkdown()).toBe(content);
  // Tab and Shift+Tab are separate steps of the history, though they follow each other at once.
  // One undo therefore takes back just the second and leads to the moved text, not to the first
  // one.
  act(() => void editor.commands.undo());
  expect(handle.getMarkdown()).toBe(moved);
});

it.each([
  ['| a |\n| --- |\n| b |\n\nc', 'c', 'Backspace', '| a |\n| --- |\n| bx |\n\nc'],
  ['a\n\n| b |\n| --- |\n| c |', 'a', 'Delete', 'a\n\n| xb |\n| --- |\n| c |'],
])(
  'in %j beside %j enters the table by %s instead of selecting its cells',
  (content, word, key, expected) => {
    const { editor, handle } = renderEditor(content);
    caretBefore(editor, word);
    // Delete reaches the table only from the end of the paragraph, and caretBefore stops in front
    // of the word.
    if (key === 'Delete') editor.commands.setTextSelection(editor.state.selection.from + word.length);
    fireEvent.keyDown(editor.view.dom, { key });
    // The letter shows where the caret went: from below it enters behind the "b" of the last cell,
    // from above before the "b" of the first.
    editor.view.dispatch(editor.state.tr.insertText('x'));
    expect(handle.getMarkdown()).toBe(expected);
  },
);

it.each([
  ['| a | b |\n| --- | --- |\n| c | d |', 'd'],
  ['| a | b |\n| --- | --- |\n| c | d |\n\ne', 'e'],
])('leads Ctrl+End in %j behind %j', (content, last) => {
  const { editor } = renderEditor(content);
  fireEvent.keyDown(editor.view.dom, { key: 'End', ctrlKey: true });
  expect(editor.state.selection.$from.nodeBefore?.text).toBe(last);
});

it('selects by Ctrl+Shift+End also up to the end of a task', () => {
  const { editor } = renderEditor('a\n\nb\n\n- [ ] c\n- [ ] d');
  caretBefore(editor, 'b');
  fireEvent.keyDown(editor.view.dom, { key: 'End', ctrlKey: true, shiftKey: true });
  const { from, to } = editor.state.selection;
  // The space given to textBetween stands between blocks, so "b c d" shows that the selection runs
  // from the paragraph through both tasks.
  expect(editor.state.doc.textBetween(from, to, ' ')).toBe('b c d');
});

it.each([
  ['a', 'ab'],
  ['> a', '> a\n\nb'],
  ['> [!note] a', '> [!note] a\n\nb'],
  ['| a |\n| --- |\n| c |', '| a |\n| --- |\n| c |\n\nb'],
])('writes below %j by a click there', (content, expected) => {
  const { editor, handle } = renderEditor(content);
  fireEvent.mouseDown(document.querySelector('.wysiwyg-editor-end') as Element);
  // The click alone must not show in the Markdown, even where it makes room for a new paragraph.
  // That room becomes text with the first letter: behind "a" the same paragraph goes on, below a
  // quote or a table a new one begins.
  expect(handle.getMarkdown()).toBe(content);
  editor.view.dispatch(editor.state.tr.insertText('b'));
  expect(handle.getMarkdown()).toBe(expected);
});

it.each([
  ['> a', '> ab'],
  ['```\na\n```', '```\nab\n```'],
  ['| a |\n| --- |\n| c |', '| a |\n| --- |\n| cb |'],
])('writes on in %j after a click below and Backspace', (content, expected) => {
  const { editor, handle } = renderEditor(content);
  fireEvent.mouseDown(document.querySelector('.wysiwyg-editor-end') as Element);
  // Backspace leaves the place below and puts the caret at the end of the block above, so that "b"
  // joins the "a" of the quote instead of standing on a line of its own.
  fireEvent.keyDown(editor.view.dom, { key: 'Backspace' });
  editor.view.dispatch(editor.state.tr.insertText('b'));
  expect(handle.getMarkdown()).toBe(expected);
});

it.each(['a\n\n| b |\n| --- |\n| c |', 'a\n\n> b'])(
  'takes Enter below %j back to the place below it',
  (content) => {
    const { editor, handle } = renderEditor(content);
    fireEvent.mouseDown(document.querySelector('.wysiwyg-editor-end') as Element);
    // Compared as JSON, which holds the kind of the selection and its positions. Enter followed by
    // Backspace must restore both, and leave no blank line in the Markdown.
    const place = editor.state.selection.toJSON();
    for (const key of ['Enter', 'Backspace']) fireEvent.keyDown(editor.view.dom, { key });
    expect(editor.state.selection.toJSON()).toEqual(place);
    expect(handle.getMarkdown()).toBe(content);
  },
);

/** With each letter as wide as the step of a list. */
it.each([
  ['- a\n- b\n\ncd', 'b', 0, 'b\n'],
  ['- a\n  - b\n- cd', 'b', 0, 'b\n'],
  ['- [ ] a\n- [ ] bc', 'b', 0, 'bc'],
  ['- ab\n\ncd', 'a', 1, ''],
  ['a\n\nbc', 'b', 0, ''],
])('selects whole lines of %j by Shift+Down from %j', (content, word, offset, selected) => {
  const { editor } = renderEditor(content);
  const { view } = editor;
  // Without a layout nobody can tell where a line ends, so each paragraph counts as a single line.
  view.endOfTextblock = () => true;
  // The column is the depth plus the offset. In the first text "b" lies at depth 3, thus at 3, and
  // so does the end of "cd" with 1 + 2. Going by the column alone would select "b" and "cd";
  // expected is the line of "b" up to the start of the next. Where the expected text is empty, the
  // selection must stay as it was: in the middle of an item, or in a plain paragraph.
  view.coordsAtPos = (position) => {
    const { depth, parentOffset } = view.state.doc.resolve(position);
    return { left: depth + parentOffset, right: 0, top: 0, bottom: 0 };
  };
  caretBefore(editor, word);
  editor.commands.setTextSelection(editor.state.selection.from + offset);
  fireEvent.keyDown(view.dom, { key: 'ArrowDown', shiftKey: true });
  const { from, to } = editor.state.selection;
  expect(editor.state.doc.textBetween(from, to, '\n')).toBe(selected);
});

it.each(['a', '- a\n- b', '| a | b |\n| --- | --- |\n| c | d |', '```\nb\n```'])(
  'lets Tab out of %j right after Escape only',
  (content) => {
    const { editor, handle } = renderEditor(content);
    const press = (key: string, shiftKey = false) => fireEvent.keyDown(editor.view.dom, { key, shiftKey });
    const before = handle.getMarkdown();
    press('Escape');
    expect(press('Tab')).toBe(true);
    press('Escape');
    // Shift goes down before Tab when both are pressed, so it must not use up the Escape. Another
    // key, such as the arrow below, does.
    press('Shift', true);
    expect(press('Tab', true)).toBe(true);
    expect(handle.getMarkdown()).toBe(before);
    press('Escape');
    press('ArrowLeft');
    expect(press('Tab')).toBe(false);
    // While a word is being composed, Escape belongs to the input method, and the next Tab stays
    // with the editor.
    fireEvent.keyDown(editor.view.dom, { key: 'Escape', isComposing: true });
    expect(press('Tab')).toBe(false);
  },
);

it('leaves Tab to the browser where the focus is on a part of the text', () => {
  const { editor } = renderEditor('| a | b |\n| --- | --- |\n| c | d |');
  const scrolled = editor.view.dom.querySelector('.tableWrapper');
  // The event starts at the wrapper of the table, not at the editable root, as it does when the
  // wrapper has the focus. If the wrapper were missing, null would fail the comparison.
  expect(scrolled && fireEvent.keyDown(scrolled, { key: 'Tab' })).toBe(true);
});

it('shows the callouts of known types, through edits and a text from outside', () => {
  const { editor } = renderEditor('> [!WARNING] a\n>\n> > [!tip]\n> > b\n\n> [!foo] c\n\n> \\[!note] d');
  expect(texts(editor, '.callout-header')).toEqual(['⚠️警告', '💡提示']);
  expect(editor.view.dom.querySelector('.callout-source-tag')?.textContent).toBe('[!WARNING] ');
  // The quote and its paragraph open at 0 and 1, so the text begins at 2. Behind "[!" the seven
  // letters of WARNING reach from 4 to 11, and the tag becomes "[!bug]".
  editor.view.dispatch(editor.state.tr.insertText('bug', 4, 11));
  expect(texts(editor, '.callout-header')).toEqual(['🐛Bug', '💡提示']);
  applyOutsideContent(editor, editor.state.doc);
  expect(texts(editor, '.callout-header')).toEqual(['🐛Bug', '💡提示']);
  // Position 9 lies before the "a" of "[!bug] a". Lifted out of its quote, that paragraph loses
  // its title, while the callout nested below keeps its own.
  editor.chain().setTextSelection(9).lift('blockquote').run();
  expect(texts(editor, '.callout-header')).toEqual(['💡提示']);
});

it('keeps the caret in a paragraph that was cut short elsewhere', () => {
  const { editor } = renderEditor('a\n\nbcd\n\ne');
  // 7 is the end of "bcd", whose text begins at 4. In the new document "b" ends at 5, and 7 is
  // already the start of "e", so a caret kept by its number alone would slip into the next
  // paragraph.
  editor.commands.setTextSelection(7);
  applyOutsideContent(editor, new LoadedMarkdown(editor.schema, 'a\n\nb\n\ne\n\nf').doc);
  expect(editor.state.selection.$from.parent.textContent).toBe('b');
});

it('looks only at the block that changed', () => {
  const { editor } = renderEditor(Array.from({ length: 20 }, (_, index) => `> quote ${index}`).join('\n\n'));
  const decorate = vi.fn((_block, at: number) => [Decoration.inline(at + 2, at + 3, { class: 'first' })]);
  editor.registerPlugin(new Plugin({ state: blockDecorations('blockquote', decorate) }));
  // Registering the plugin has it look at all twenty quotes. Those calls are dropped, so that only
  // the edit is counted.
  decorate.mockClear();
  caretBefore(editor, '7');
  editor.commands.insertContent('x');
  expect(decorate).toHaveBeenCalledOnce();
});

it('copies an empty paragraph as one that other programs show, and takes it back empty', () => {
  const { editor, handle } = renderEditor('a\n\n\nb');
  editor.commands.selectAll();
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
  // The paragraph between "a" and "b" must not go out as an invisible filler: the break gives it a
  // height in other programs. Pasted back, it has to become an empty paragraph again, not one with
  // a line break in it.
  expect(dom.innerHTML).toContain('<p><br></p>');
  editor.commands.deleteSelection();
  const event = Object.assign(new Event('paste'), { clipboardData: null });
  act(() => void editor.view.pasteHTML(dom.innerHTML, event));
  expect(handle.getMarkdown()).toBe('a\n\n\nb');
});

it('sets the width of a column by a drag of its border, but not by a click there, and undo takes it back', () => {
  const { editor } = renderEditor('| a | b |\n| --- | --- |\n| c | d |');
  const { view } = editor;
  const pull = (by: number) => {
    // Hovering a border needs a layout, so the handle is set by hand. The table opens at 0 and its
    // row at 1, which makes 2 the position of the first cell.
    view.dispatch(view.state.tr.setMeta(columnResizingPluginKey, { setHandle: 2 }));
    fireEvent.mouseDown(view.dom, { clientX: 10 });
    fireEvent.mouseUp(view.dom, { clientX: 10 + by });
    return view.dom.querySelector('col')?.style.width;
  };
  // A press without a move must neither fix a width nor leave a step to undo. The drag by 200
  // starts from a column that measures 0 here, and so ends at 200px.
  expect(pull(0)).toBe('');
  expect(editor.can().undo()).toBe(false);
  expect(pull(200)).toBe('200px');
  act(() => void editor.commands.undo());
  expect(view.dom.querySelector('col')?.style.width).toBe('');
});
