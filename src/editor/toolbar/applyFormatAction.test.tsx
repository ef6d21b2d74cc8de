/*
 * Tests what toolbar commands do to a note in the rich-text editor. The cases open an editor on
 * some Markdown, set a selection, apply a command through runToolbarItem or applyFormatAction, and
 * read the Markdown back from the handle. The last test goes the other way: it renders the toolbar
 * and checks which buttons the selection presses.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { renderEditor } from '../../richtext/editor/renderEditor';
import { renderInPage } from '../../theme/renderInPage';
import { applyFormatAction } from './applyFormatAction';
import { EDITOR_COMMANDS, type EditorCommandId } from './editorCommands';
import { NoteEditorToolbar } from './NoteEditorToolbar';
import { runToolbarItem } from './runToolbarItem';

// One test replaces clientWidth on the prototype of all HTML elements. Left in place, this would
// reach into whatever runs next.
afterEach(() => vi.restoreAllMocks());

/** With the "b" selected. */
function openWithSelection() {
  const opened = renderEditor('a b c');
  // The paragraph opens at position 0 and its text begins at 1, so "a" spans 1 to 2, the space 2
  // to 3 and "b" 3 to 4.
  opened.editor.commands.setTextSelection({ from: 3, to: 4 });
  return opened;
}

// Inline commands change the selected letter alone, while those for blocks take the whole line.
// For image and aiChat the note has to stay as it was. Patterns stand where spaces or empty cells
// may vary.
it.each<[EditorCommandId, string | RegExp]>([
  ['bold', 'a **b** c'],
  ['italic', 'a *b* c'],
  ['strike', 'a ~~b~~ c'],
  ['inlineCode', 'a `b` c'],
  ['highlight', 'a ==b== c'],
  ['bulletList', '- a b c'],
  ['orderedList', '1. a b c'],
  ['taskList', '- [ ] a b c'],
  ['quote', '> a b c'],
  ['heading', '## a b c'],
  ['codeBlock', '```\na b c\n```'],
  ['inlineMath', 'a $b$ c'],
  ['blockMath', /^a ?\n\n\$\$\nb\n\$\$\n\n ?c$/],
  ['table', /^a b\n\n(\|.*\|.*\|.*\|\n){4}\n c$/],
  ['divider', 'a b\n\n---\n\n c'],
  ['wikiLink', 'a [[b]] c'],
  ['colorText', 'a <span style="color:#ef4444">b</span> c'],
  ['callout', '> [!note] a b c'],
  ['image', 'a b c'],
  ['aiChat', 'a b c'],
])('applies %s to a selection', (id, expected) => {
  const { editor, handle } = openWithSelection();
  act(() => runToolbarItem(editor, EDITOR_COMMANDS[id]));
  // stringMatching lets the one assertion take both kinds of expectation; a plain string has to
  // match in full.
  expect(handle.getMarkdown()).toEqual(
    typeof expected === 'string' ? expected : expect.stringMatching(expected),
  );
});

// The middle column is spread into the arguments behind the editor, so an omitted suffix or
// placeholder falls back to its default. This is how the unknown marker "<b>" comes to wrap the
// general "文本", written as literal text and not as HTML.
it.each<[string, [marker: string, suffix?: string, placeholder?: string], string]>([
  ['', ['![a---b|.png](images/a---b.png)'], '![a---b|.png](images/a---b.png)\n'],
  ['ab', ['![](images/a.png)'], 'a\n\n![](images/a.png)\n\nb'],
  ['', ['> [!tip] ', '\n> ', '内容'], '> [!tip] 内容'],
  ['', [':::tip', ':::'], '> 内容'],
  ['', ['[[', ']]', '笔记标题'], '[['],
  ['', ['<b>', '</b>'], '&lt;b>文本&lt;/b>'],
  ['# a', [''], 'a'],
  ['| a |\n| --- |', ['\n\n---\n'], '| a |\n| --- |\n\n---\n'],
  ['a $x$ <kbd>b</kbd> **c**\nd', ['```\n', '\n```'], '```\na $x$ <kbd>b</kbd> c\n```\n\nd'],
  ['# **a**', ['__clearFormat__'], 'a'],
])('makes of %j by %j', (before, markers, after) => {
  const { editor, handle } = renderEditor(before);
  // Selects the first letter of a paragraph. In "ab" that is "a", and the picture lands behind it
  // and splits the paragraph.
  editor.commands.setTextSelection({ from: 1, to: 2 });
  act(() => void applyFormatAction(editor, ...markers));
  expect(handle.getMarkdown()).toBe(after);
});

it.each([
  ['![a](images/a.png)', '![a](images/a.png)\n\nnext'],
  ['\n$$\n', '$$\nE = mc^2\n$$\n\nnext'],
  ['> [!tip] ', '> [!tip] next'],
])('goes on behind what %j has inserted, and writes over nothing but a placeholder', (marker, written) => {
  const { editor, handle } = renderEditor('');
  act(() => void applyFormatAction(editor, marker));
  // With no position given, insertText replaces the selection, just as typing does. If the command
  // left its picture or formula selected, "next" would wipe it out; the placeholder of the callout
  // is meant to be replaced.
  act(() => editor.view.dispatch(editor.state.tr.insertText('next')));
  expect(handle.getMarkdown()).toBe(written);
});

it.each(['$', '\n$$\n', '> [!tip] ', '- ', '---', '|---'])('keeps a selected picture with %j', (marker) => {
  const { editor, handle } = renderEditor('a\n\n![p](images/a.png)\n\nb');
  // The paragraph "a" takes up positions 0 to 3, its one letter and its two borders, so the
  // picture begins at 3.
  editor.commands.setNodeSelection(3);
  act(() => void applyFormatAction(editor, marker, '', 'x'));
  expect(handle.getMarkdown()).toContain('![p](images/a.png)');
});

it('opens one link by a double click', () => {
  const { editor, handle } = renderEditor('a');
  editor.commands.setTextSelection(2);
  // The second call finds "[[" right before the caret and adds nothing, hence two brackets and not
  // four.
  for (const _ of ['click', 'click']) act(() => void applyFormatAction(editor, '[[', ']]', '笔记标题'));
  expect(handle.getMarkdown()).toBe('a[[');
});

it('shows in the toolbar which formats the selection has', async () => {
  // A simulated DOM does no layout and would report a width of 0. This one leaves the tools room
  // in the row.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(2000);
  const { editor } = renderEditor('##### a **b**\n\nplain');
  renderInPage(
    <NoteEditorToolbar editorMode="wysiwyg" editor={editor} onInsert={vi.fn()} onClearFormat={vi.fn()} />,
  );
  // The query form gives an empty list where nothing is pressed, while getAllByRole would throw
  // and the last expectation could not be met.
  const pressed = () => screen.queryAllByRole('button', { pressed: true }).map(({ ariaLabel }) => ariaLabel);

  act(() => editor.commands.setTextSelection({ from: 3, to: 4 }));
  expect(pressed()).toEqual(['当前：标题 5', '粗体']);
  await userEvent.click(screen.getByRole('button', { name: '粗体' }));
  expect(pressed()).toEqual(['当前：标题 5']);
  // The heading "a b" takes up positions 0 to 5 and the text below begins at 6, so 8 is a caret
  // within "plain", where neither format applies.
  act(() => editor.commands.setTextSelection(8));
  expect(pressed()).toEqual([]);
});
