import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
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
  startFakeCore({ 'note:get-by-id': () => ({ success: true, data: board }) });
  const updateNote = vi.fn();
  const editing = new NoteEditing({ updateNote, findNote: () => undefined, togglePinNote: vi.fn() }, vi.fn());
  editing.store.setState({ noteId: 1, content: 'text' });

  const insertion = new SourceText(editing).insertWhenReady(Promise.resolve('![](images/a.png)'), {
    start: 2,
    end: 2,
  });
  editing.store.setState({ noteId: shownId, noteType: 'whiteboard', content: '' });

  await expect(insertion).rejects.toThrow('笔记已变为画布');
  await flushEditorSaves();
  expect(updateNote).not.toHaveBeenCalled();
});

it('keeps a late picture of a note that was left until the disk has room for it', async () => {
  startFakeCore({
    'note:get-by-id': () => ({ success: true, data: noteRecord({ id: 1, content: 'text' }) }),
  });
  const updateNote = vi.fn(async () => ({ success: true }));
  const full = { success: false, error: '磁盘已满，请先腾出空间' };
  for (let attempt = 0; attempt < 2; attempt++) updateNote.mockResolvedValueOnce(full);
  const editing = new NoteEditing({ updateNote, findNote: () => undefined, togglePinNote: vi.fn() }, vi.fn());
  editing.store.setState({ noteId: 1, content: 'text' });

  const insertion = new SourceText(editing).insertWhenReady(Promise.resolve('![](a.png)'), {
    start: 4,
    end: 4,
  });
  editing.store.setState({ noteId: 2, content: '' });
  await insertion;
  expect(updateNote).toHaveBeenCalledTimes(2);
  await flushEditorSaves({ reason: 'close' });
  expect(updateNote).toHaveBeenLastCalledWith(1, expect.objectContaining({ content: 'text![](a.png)' }));
  expect(updateNote).toHaveBeenCalledTimes(3);
});
