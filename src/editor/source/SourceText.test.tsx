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
