/*
 * Opens an ordinary note and five quick notes in windows of their own, closes them all, and checks
 * which notes are left. The real note service, window manager and test database work together here
 * on a recorded desktop.
 */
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
  // The cases below are reached as `old + 1` to `old + 5`, which relies on the database giving out
  // successive ids.
  const old = notes.create({ title: '', content: '' }).id;
  await windows.createNoteWindow(old);
  for (const _ of ['empty', 'written', 'shown', 'blank board', 'drawn'])
    await openQuickNote(noteService, windows);
  notes.update(old + 2, { content: '牛奶' });
  // Without elements the content is still a JSON text, so an empty board has to be recognised by
  // its scene.
  const draw = (id: number, ...elements: object[]) =>
    notes.update(id, { note_type: 'whiteboard', content: JSON.stringify({ type: 'excalidraw', elements }) });
  draw(old + 4);
  draw(old + 5, { id: 'box', type: 'rectangle' });
  pages.globals.set('__zezarVisibleNoteId', old + 3);
  for (const window of windows.getAllWindows()) window.destroy();
  await finish(); // The program may be quitting, and close the database.
  const left = [0, 1, 2, 3, 4, 5].filter((place) => notes.findById(old + place));
  // Gone are 1, the empty note, and 4, the blank board. Note 0 is as empty but wasn't opened as a
  // quick note; 2 has text, 3 is shown in the main window, 5 has a rectangle.
  expect(left).toEqual([0, 2, 3, 5]);
});
