/*
 * Checks that ids match as text, whether given as number or string, and that missing ones give
 * null.
 */
import { expect, it } from 'vitest';
import { contextNoteId, findNoteById } from './noteLookup';

it('finds a note by its id in either form', () => {
  const notes = [{ id: 7 }, { id: 8 }];
  expect(findNoteById(notes, '8')).toBe(notes[1]);
  expect(findNoteById(notes, '')).toBeNull();
  expect(findNoteById(null, 7)).toBeNull();
});

// An empty selectedNoteId counts as absent, so the current note is taken instead.
it.each([
  [{ selectedNoteId: 3, currentNoteId: 4 }, 3],
  [{ selectedNoteId: '', currentNoteId: 4 }, 4],
  [{}, null],
  ['note', null],
])('takes the note from the context %j', (context, id) => {
  expect(contextNoteId(context)).toBe(id);
});
