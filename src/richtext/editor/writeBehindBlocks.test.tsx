/*
 * Checks that writing begun while a picture is selected lands in a new paragraph behind it,
 * whichever way it begins. Each case fires one DOM event at the editor, and the shared body
 * compares the note's Markdown after the writing and again after a single undo.
 */
import { act, fireEvent } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderEditor } from './renderEditor';
import { undoAboveBaseline } from './undoBaseline';

/**
 * The picture opens the note, so position 0 selects it, and 尾 shows that x gets a paragraph of its
 * own between the two.
 */
const NOTE = '![图](images/a.png)\n\n尾';
const PASTED = { getData: (type: string) => (type === 'text/plain' ? 'x' : ''), items: [], files: [] };

it.each<readonly [string, (text: HTMLElement) => void]>([
  ['a letter', (text) => fireEvent.keyPress(text, { key: 'x', charCode: 120 })],
  ['the first key of an input method', (text) => fireEvent.keyDown(text, { key: 'Process', keyCode: 229 })],
  ['a word without a key', (text) => fireEvent.compositionStart(text)],
  ['dictation', (text) => fireEvent(text, new InputEvent('beforeinput', { inputType: 'insertText' }))],
  [
    'a sign of the system',
    (text) => fireEvent(text, new InputEvent('beforeinput', { inputType: 'insertText', data: 'x' })),
  ],
  ['Enter', (text) => fireEvent.keyDown(text, { key: 'Enter' })],
  ['a new line', (text) => fireEvent.keyDown(text, { key: 'Enter', shiftKey: true })],
  ['a paste', (text) => fireEvent.paste(text, { clipboardData: PASTED })],
])('writes behind a selected picture with %s, and one undo brings all back', (_, write) => {
  const { editor, handle } = renderEditor(NOTE);
  act(() => {
    editor.commands.setNodeSelection(0);
    write(editor.view.dom);
    // What the browser writes itself, which the tests' document doesn't.
    if (!handle.getMarkdown().includes('x')) editor.view.dispatch(editor.state.tr.insertText('x'));
  });
  expect(handle.getMarkdown()).toBe('![图](images/a.png)\n\nx\n\n尾');
  // This one call must take back both x and the paragraph made for it.
  act(() => undoAboveBaseline(editor));
  expect(handle.getMarkdown()).toBe(NOTE);
});
