import { expect, it } from 'vitest';
import { NoteDAO } from '../../dao/NoteDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from '../../services/notes/NoteService';
import { openQuickNote } from '../../services/shortcuts/openQuickNote';
import { WindowManager } from '../../services/windows/WindowManager';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { removeEmptyNotes } from './emptyNotes';

const dbManager = useTestDatabase();

it('takes a quick note away with its window, unless something stands in it or the main window shows it', async () => {
  const { shell, pages } = createRecordingShell('/nowhere');
  const noteService = new NoteService(dbManager);
  const settings = {
    getSetting: async () => ({ success: true as const, data: undefined }),
    getAllSettings: async () => ({ success: true as const, data: {} }),
  };
  const windows = new WindowManager(settings, { shell });
  windows.mainWindow = shell.windows.create({ page: 'index', width: 800, height: 600 });
  const finish = removeEmptyNotes(windows, { noteService, dbManager });

  const notes = new NoteDAO(dbManager);
  const old = notes.create({ title: '', content: '' }).id;
  await windows.createNoteWindow(old);
  for (const words of ['', '牛奶', '']) {
    await openQuickNote(noteService, windows);
    if (words) notes.update(old + 2, { content: words });
  }
  pages.globals.set('__zezarVisibleNoteId', old + 3);
  for (const window of windows.getAllWindows()) window.destroy();
  await finish(); // The program may be quitting, and close the database.
  const left = [old, old + 1, old + 2, old + 3].filter((id) => notes.findById(id));
  expect(left).toEqual([old, old + 2, old + 3]);
});
