/*
 * Derives the user's location from the state of the main page or for a window with one note, then
 * writes it into a context package. A note counts as open only in the notes view outside the
 * trash, or in its own window.
 */
import { expect, it } from 'vitest';
import {
  currentPageLocation,
  type LocatedContext,
  standaloneNoteLocation,
  withPageLocation,
} from './pageLocation';

it.each([
  [
    { currentView: 'notes', selectedNoteId: 7 },
    { view: 'notes', label: '笔记', noteId: '7' },
  ],
  [
    { currentView: 'notes', selectedNoteId: 7, noteTrashOpen: true },
    { view: 'notes', label: '回收站', noteId: null },
  ],
  [
    { currentView: 'todo', selectedNoteId: 7, noteTrashOpen: true },
    { view: 'todo', label: '待办', noteId: null },
  ],
  [{ currentView: 'widget:a' }, { view: 'widget:a', label: 'widget:a', noteId: null }],
  [{ currentView: '' }, { view: 'notes', label: '笔记', noteId: null }],
])('tells where the user is with %j', (state, location) => {
  expect(currentPageLocation(state)).toEqual(location);
});

it('tells whether the note at hand is on the screen', () => {
  // A new object for each call, because withPageLocation changes the one it is given.
  const contextOf = (id: number): LocatedContext => ({ currentNote: { id } });
  expect(withPageLocation(contextOf(7), standaloneNoteLocation('7'))).toEqual({
    location: { view: 'note-window', label: '独立笔记窗口', noteOpen: true },
    currentNote: { id: 7, visible: true },
  });
  const elsewhere = withPageLocation(
    contextOf(7),
    currentPageLocation({ currentView: 'todo', selectedNoteId: 7 }),
  );
  expect(elsewhere.currentNote?.visible).toBe(false);
  expect(elsewhere.location?.noteOpen).toBe(false);
  expect(withPageLocation(contextOf(7), null)).toEqual(contextOf(7));
});
