/*
 * Runs a table of removals from a list of four notes and checks which id `pickNextNoteId` leaves
 * open.
 */
import { expect, it } from 'vitest';
import { pickNextNoteId } from './pickNextNoteId';

const NOTES = [{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }];

// A row holds the rule, the current id, the removed ids, the preference and the expected id. As a
// preference, undefined means none was given, while null asks for no open note.
it.each([
  ['stays while the note is left', 2, [3], 4, 2],
  ['moves to the note after it', 2, [2], undefined, 3],
  ['skips what was removed with it', 2, [2, 3], undefined, 4],
  ['moves to the nearest before it at the end', 4, [3, 4], undefined, 2],
  ['ends with the last note', 2, [1, 2, 3, 4], undefined, null],
  ['follows a preference', 2, [2], 1, 1],
  ['ignores a preference for a removed note', 2, [2, 4], 4, 3],
  ['ignores a preference for a note outside the list', 2, [2], 9, 3],
  ['goes when nothing is preferred', 2, [2], null, null],
  ['takes the first note for one outside the list', 9, [9, 1], undefined, 2],
  ['compares ids as text', 2, ['2'], '4', 4],
])('the selection %s', (_rule, current, removed, preferred, next) => {
  expect(pickNextNoteId(NOTES, current, removed, preferred)).toBe(next);
});
