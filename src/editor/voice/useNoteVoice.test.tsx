/*
 * Checks where spoken content lands in both forms of a note. The first two tests write into a
 * rendered rich text editor and type on at once, which shows whether the caret has moved. The
 * table of cases passes plain Markdown and a caret to `placeSpoken` and splices in what comes
 * back.
 */
import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderEditor } from '../../richtext/editor/renderEditor';
import { placeSpoken, type Spoken } from './spoken';
import { writeRichText } from './useNoteVoice';

it('puts a recording and its words behind the sentence that is being written, and reads no markup in them', () => {
  const { editor, handle } = renderEditor('one\n\ntwo');
  act(() => {
    // Position 1 is before the "o", so 3 lies between "on" and "e". Both dashes land there,
    // because neither insertion moves the selection.
    editor.commands.setTextSelection(3);
    writeRichText(editor, { path: 'audio/rec.webm' });
    editor.commands.insertContent('-');
    writeRichText(editor, { text: 'a <b>c', recording: 'audio/rec.webm' });
    editor.commands.insertContent('-');
  });
  // An image has no text of its own, so its `src` stands for it.
  const blocks = editor.state.doc.children.map((node) => node.attrs.src ?? node.textContent);
  expect(blocks).toEqual(['on--e', 'audio/rec.webm', 'a <b>c', 'two']);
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

// In the samples "|" is the caret, so "^" has to stand for the pipes of a table.
it.each<readonly [string, Spoken, string]>([
  ['写到|一半\n下一行', { path: 'a.ogg' }, '写到一半\n\n![录音](a.ogg)\n\n下一行'],
  ['^ 甲 ^\n^ 乙| ^\n^ 丙 ^', { path: 'a.ogg' }, '^ 甲 ^\n^ 乙 ^\n^ 丙 ^\n\n![录音](a.ogg)\n'],
  ['上\n|\n下', { path: 'a.ogg' }, '上\n\n![录音](a.ogg)\n\n下'],
  [
    '上\n\n![录音](a.ogg)\n下|',
    { text: '说的话', recording: 'a.ogg' },
    '上\n\n![录音](a.ogg)\n\n说的话\n\n下',
  ],
  ['![录音](a.ogg)\n\n写到|一半', { text: '说的话' }, '![录音](a.ogg)\n\n写到一半\n\n说的话\n'],
])('parts no line of "%s" with %j', (shown, spoken, expected) => {
  const content = shown.replace('|', '').replaceAll('^', '|');
  // In the first case the caret is 2, the line ends at 4, and one of the two breaks behind the
  // link is already in the note.
  const { at, text } = placeSpoken(content, spoken, shown.indexOf('|'));
  expect(content.slice(0, at) + text + content.slice(at)).toBe(expected.replaceAll('^', '|'));
});
