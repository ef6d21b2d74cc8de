/*
 * Drives `SelectionToolbar` through right clicks, mouse and keys, in the rich-text editor and over
 * a plain text area. The helpers query the page anew at each call, so they can be compared before
 * and after a click. The settings live in a store that all the tests share, hence the reset after
 * each.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { Editor } from '@tiptap/core';
import { createRef } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderEditor } from '../../richtext/editor/renderEditor';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { SelectionToolbar } from './SelectionToolbar';

afterEach(() => useStore.setState({ aiPanelMode: 'selection', floatingPanelItems: null }));

const panel = () => screen.queryByRole('dialog');
const highlighted = () => document.querySelector('.ai-assist-selection')?.textContent;
const click = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

function rightClick(editor: Editor, from: number, to: number): void {
  act(() => editor.commands.setTextSelection({ from, to }));
  fireEvent.contextMenu(editor.view.dom, { clientX: 100, clientY: 300 });
}

it.each([
  ['AI 翻译', '请将以下文本翻译为英文（如果原文是英文则翻译为中文）：\n\n', true],
  ['自由提问', '请围绕以下选中文本与我继续对话：\n\n', false],
])('hands the selection to the assistant by %s', async (command, prompt, autoSend) => {
  const onOpenAI = vi.fn();
  const { editor } = renderEditor('one two', { onOpenAI });
  // Positions count the paragraph's opening as one, so "one" lies from 1 to 4 and "two" from 5 to
  // 8.
  rightClick(editor, 5, 8);
  expect(highlighted()).toBe('two');
  click(command);
  expect(onOpenAI.mock.calls).toEqual([[`${prompt}two`, { autoSend, ...(autoSend && { ownText: prompt }) }]]);
  // Nothing to undo: showing and hiding the highlight are transactions too, and must stay out of
  // the history.
  expect([panel(), highlighted(), editor.can().undo()]).toEqual([null, undefined, false]);
});

// Ending at 2 selects a single character, ending at 4 the word "one". In the last case the missing
// `onOpenAI` takes away the default commands.
it.each([
  ['one character', 'selection', 2, vi.fn()],
  ['being switched off', 'disabled', 4, vi.fn()],
  ['want of entries', 'selection', 4, undefined],
] as const)('stays closed for %s', (_, aiPanelMode, to, onOpenAI) => {
  useStore.setState({ aiPanelMode });
  rightClick(renderEditor('one two', { onOpenAI }).editor, 1, to);
  expect(panel()).toBeNull();
});

it('stays open when it is always wanted, and keeps the highlight on its text', async () => {
  useStore.setState({ aiPanelMode: 'always', floatingPanelItems: ['bold', 'unknown', 'aiChat'] });
  const { editor, handle } = renderEditor('one two');
  fireEvent.mouseDown(editor.view.dom);
  act(() => editor.commands.setTextSelection({ from: 5, to: 8 }));
  fireEvent.mouseUp(document.body);
  await waitFor(() => expect(highlighted()).toBe('two'));
  // Five characters go in before the marked word, which moves from 5–8 to 10–13. The highlight has
  // to move along.
  act(() => editor.view.dispatch(editor.state.tr.insertText('zero ', 1)));
  click('粗体');
  expect([highlighted(), handle.getMarkdown()]).toEqual(['two', 'zero one **two**']);
  // Escape closes the panel even in the mode where a click elsewhere doesn't.
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect([panel(), highlighted()]).toEqual([null, undefined]);
});

it('wraps the selection of the source, and goes below a pointer at the top of the window', () => {
  useStore.setState({ floatingPanelItems: ['bold', 'image'] });
  const area = createRef<HTMLTextAreaElement>();
  const onInsert = vi.fn();
  renderInPage(
    <>
      <textarea ref={area} defaultValue="one two" />
      <SelectionToolbar textareaRef={area} onInsert={onInsert} />
    </>,
  );
  area.current?.setSelectionRange(0, 3);
  fireEvent.contextMenu(screen.getByRole('textbox'), { clientX: 100, clientY: 30 });
  // With a panel higher than 14 pixels, 30 − height − 8 falls under the margin of 8, so the top
  // becomes 30 + 16 = 46.
  expect([panel()?.style.left, panel()?.style.top]).toEqual(['100px', '46px']);
  click('图片');
  click('粗体');
  // Two clicks but one call: a command without `inline` does nothing in the source.
  expect(onInsert.mock.calls).toEqual([['**', '**', '粗体文本']]);
});
