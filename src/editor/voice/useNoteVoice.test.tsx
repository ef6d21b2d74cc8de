import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderEditor } from '../../richtext/editor/renderEditor';
import { writeRichText } from './useNoteVoice';

it('puts a recording and its words behind the selection, and reads no markup in them', () => {
  const { editor, handle } = renderEditor('one\n\ntwo');
  act(() => {
    editor.commands.setTextSelection({ from: 1, to: 4 });
    writeRichText(editor, { path: 'audio/rec.webm' });
    writeRichText(editor, { text: 'a <b>c' });
  });
  const blocks = editor.state.doc.children.map((node) => node.attrs.src ?? node.textContent);
  expect(blocks).toEqual(['one', 'audio/rec.webm', 'a <b>c', 'two']);
  expect(handle.getMarkdown()).toContain('![录音](audio/rec.webm)');
});

it('puts the late words of a recording below it, wherever the user writes by now', () => {
  const { editor, handle } = renderEditor('one\n\n![录音](audio/rec.webm)\n\ntwo');
  act(() => {
    editor.commands.setTextSelection(editor.state.doc.content.size - 1);
    writeRichText(editor, { text: 'said', recording: 'audio/rec.webm' });
    editor.commands.insertContent(' three');
  });
  expect(handle.getMarkdown()).toBe('one\n\n![录音](audio/rec.webm)\n\nsaid\n\ntwo three');
});
