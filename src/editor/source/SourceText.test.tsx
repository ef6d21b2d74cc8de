/*
 * Tests how `SourceText` inserts Markdown at the caret, around a selection and at a place
 * remembered for a picture that arrives late. The first tests work without a text area and watch
 * the store and the calls of `updateNote`, as the note may have been left or changed its type
 * meanwhile. The others go through `openArea`, where a bare text area mirrors the store, and check
 * the exact text together with the caret or selection.
 */
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import type { NoteSource } from '../../store/saving/TextBase';
import { NoteEditing } from '../note/NoteEditing';
import { SourceText } from './SourceText';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it.each([
  ['is still shown', 1],
  ['was left', 2],
])('writes no late picture into a note that has become a whiteboard and %s', async (_where, shownId) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const board = noteRecord({ id: 1, note_type: 'whiteboard', content: '{"elements":[]}' });
  // Whoever looks up the stored note finds the whiteboard, even if another note is shown.
  startFakeCore({ 'note:get-by-id': () => ({ success: true, data: board }) });
  const updateNote = vi.fn();
  const editing = new NoteEditing({ updateNote, findNote: () => undefined, togglePinNote: vi.fn() }, vi.fn());
  editing.store.setState({ noteId: 1, content: 'text' });

  const insertion = new SourceText(editing).insertWhenReady(Promise.resolve('![](images/a.png)'), {
    start: 2,
    end: 2,
  });
  // Runs before the picture's promise is handled, so the note changes its type while the insertion
  // is still waiting.
  editing.store.setState({ noteId: shownId, noteType: 'whiteboard', content: '' });

  await expect(insertion).rejects.toThrow('笔记已变为画布');
  await flushEditorSaves();
  // The flush would write whatever is still waiting to be saved, so the board's elements were not
  // overwritten with text.
  expect(updateNote).not.toHaveBeenCalled();
});

/** Answers the editor, which shows the note again only when asked. */
async function insertLatePicture(updateNote: NoteSource['updateNote']): Promise<NoteEditing> {
  const text = noteRecord({ id: 1, content: 'text' });
  startFakeCore({ 'note:get-by-id': () => ({ success: true, data: text }) });
  const editing = new NoteEditing({ updateNote, findNote: () => undefined, togglePinNote: vi.fn() }, vi.fn());
  editing.show(toPageNote(text));
  // Position 4 is the end of "text".
  const place = { start: 4, end: 4 };
  const insertion = new SourceText(editing).insertWhenReady(Promise.resolve('![](a.png)'), place);
  // Leaves the note before the picture is inserted, so the picture has to reach a note that is no
  // longer shown.
  editing.show(toPageNote(noteRecord({ id: 2, content: '' })));
  await insertion;
  return editing;
}

it('keeps a late picture of a note that was left until the disk has room for it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const updateNote = vi.fn(async () => ({ success: true }));
  const full = { success: false, error: '磁盘已满，请先腾出空间' };
  // The first two saves report a full disk, and the third is the first to succeed.
  for (let attempt = 0; attempt < 2; attempt++) updateNote.mockResolvedValueOnce(full);
  await insertLatePicture(updateNote);
  // The picture is still unsaved, so closing must fail rather than lose it. The next flush tries
  // again.
  await expect(flushEditorSaves({ reason: 'close' })).rejects.toThrow();
  await flushEditorSaves({ reason: 'close' });
  expect(updateNote).toHaveBeenLastCalledWith(1, expect.objectContaining({ content: 'text![](a.png)' }));
  expect(updateNote).toHaveBeenCalledTimes(3);
});

it('shows a late picture to who comes back before it is saved', async () => {
  // Gets the `resolve` of the pending save, so the test decides when the save ends.
  let write = (_answer: { success: boolean }) => {};
  const updateNote = vi.fn(
    () =>
      new Promise((resolve) => {
        write = resolve;
      }),
  );
  const editing = await insertLatePicture(updateNote);
  await vi.waitFor(() => expect(updateNote).toHaveBeenCalled());
  // The record still has the old text, as the save has not answered. The unsaved text with the
  // picture has to win over it.
  editing.show(toPageNote(noteRecord({ id: 1, content: 'text' })));
  expect(editing.store.getState().content).toBe('text![](a.png)');
  write({ success: true });
  await flushEditorSaves();
});

function openArea(content: string) {
  startFakeCore({});
  const editing = new NoteEditing(
    { updateNote: vi.fn(), findNote: () => undefined, togglePinNote: vi.fn() },
    vi.fn(),
  );
  editing.show(toPageNote(noteRecord({ id: 1, content })));
  const area = Object.assign(document.createElement('textarea'), { value: content });
  document.body.append(area);
  onTestFinished(() => area.remove());
  // Takes the part of the component, which would write the store's content into the area.
  editing.store.subscribe((now) => {
    area.value = now.content;
  });
  const source = new SourceText(editing);
  source.attach(area);
  return { area, editing, source };
}

it.each([
  ['be|fore', 'be\n\n| a |\n\n|fore'],
  ['before\n\n|\n\nnext', 'before\n\n| a |\n\n|\n\nnext'],
])('writes on below a table that was inserted in %j', (marked, expected) => {
  const { area, source } = openArea(marked.replace('|', ''));
  // The `|` in the case stands for the caret: "be|fore" gives position 2 in "before".
  area.setSelectionRange(marked.indexOf('|'), marked.indexOf('|'));
  source.insertMarkdown('| a |\n');
  // Writes a `|` at the caret, so the comparison covers its place as well as the text.
  area.setRangeText('|');
  expect(area.value).toBe(expected);
});

it('leaves marks by the key that has set them, and takes away those around nothing', () => {
  // Gives the document an `execCommand` that reports failure, so the text has to be changed some
  // other way.
  Object.assign(document, { execCommand: () => false });
  onTestFinished(() => Object.assign(document, { execCommand: undefined }));
  const { area, source } = openArea('');
  const press = (mark: string) => source.insertMarkdown(mark, mark, '文本');
  // Overwrites the selection, such as a placeholder, and puts the caret behind the typed text, as
  // typing does.
  const type = (text: string) => area.setRangeText(text, area.selectionStart, area.selectionEnd, 'end');
  press('**');
  // Only the placeholder is between the marks, so the second press removes the whole pair.
  press('**');
  expect(area.value).toBe('');
  press('*');
  type('a');
  press('**');
  type('b');
  // The text is now `*a**b***` with the caret behind the "b". This press steps over the `**` and
  // the next one over the `*`, so the "c" lands outside of both.
  press('**');
  press('*');
  type('c');
  expect(area.value).toBe('*a**b***c');
});

it.each([
  [['**', '**'], ['*', '*'], '***a***'],
  [['[[', ']]'], ['[[', ']]'], '[[a]]'],
])('has the placeholder in %j overwritten also after a press of %j', (first, second, expected) => {
  const { area, source } = openArea('');
  for (const [before, after] of [first, second]) source.insertMarkdown(before ?? '', after, '文本');
  // Replaces what is selected. The result fits only if the second press has left the placeholder
  // selected.
  area.setRangeText('a', area.selectionStart, area.selectionEnd);
  expect(area.value).toBe(expected);
});

it.each([
  [['$', '$', 'x'], '[| 甲 |]', '| 甲$x$ |'],
  [['\n$$\n', '\n$$\n', 'x'], '| [甲] |\n| 乙 |', '| 甲 |\n| 乙 |\n\n$$\nx\n$$\n'],
  [['\n\n---\n', '', ''], '| [甲] |\n| 乙 |', '| 甲 |\n| 乙 |\n\n---\n'],
  [['```\n', '\n```', '代码'], '| [甲] |\n| 乙 |', '```\n| 甲 |\n| 乙 |\n```'],
  [['**', '**', '粗体'], '| [甲 | 乙 |]', '| **甲** | **乙** |'],
] as const)(
  'keeps a table whole when %j is inserted in %s',
  ([before, after, placeholder], shown, expected) => {
    const { area, source } = openArea(shown.replace(/[[\]]/g, ''));
    const start = shown.indexOf('[');
    // The brackets in the case enclose the selection. The end is one less than the index of `]`,
    // because the `[` before it is gone: `[| 甲 |]` selects 0 to 5.
    area.setSelectionRange(start, shown.indexOf(']') - 1);
    source.insertMarkdown(before, after, placeholder);
    expect(area.value).toBe(expected);
  },
);

it('puts a table behind the selected words', () => {
  const { area, source } = openArea('one two');
  // Selects "one", which must stay in front of the table instead of being overwritten by it.
  area.setSelectionRange(0, 3);
  source.insertMarkdown('| a |\n');
  expect(area.value).toBe('one\n\n| a |\n\n two');
});

it('leaves the caret with who types on until a picture comes', async () => {
  const { area, editing, source } = openArea('text');
  let store = (_text: string) => {};
  const picture = new Promise<string>((resolve) => {
    store = resolve;
  });
  const insertion = source.insertWhenReady(picture, { start: 4, end: 4 });
  // Typed after the place was taken. The picture still belongs at 4, between "text" and " on".
  editing.edit({ content: 'text on' });
  store('![](a.png)');
  await insertion;
  expect(area.value).toBe('text![](a.png) on');
  // The caret is at 17, behind " on", and not at 14, where the picture ends.
  expect(area.selectionStart).toBe(area.value.length);
});
