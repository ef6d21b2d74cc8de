/*
 * Puts one note at a time through `filterNotes` and expects it back or an empty list. Each row
 * names the case, the filters that differ from `NO_FILTERS`, the note and whether it passes.
 */
import { expect, it } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { PageNote } from '../../../common/types/notes/note';
import { filterNotes, NO_FILTERS, type NoteFilters } from './noteFilters';

/**
 * 06:00 UTC on 8 March 2026. Stored times without a zone count as UTC here: 07:00 on 7 March is 23
 * hours ago and passes "today", 05:00 is 25 hours ago and doesn't.
 */
const NOW = Date.UTC(2026, 2, 8, 6);

function note(fields: Partial<PageNote>): PageNote {
  return { ...noteRecord({ id: 1 }), tags: [], ...fields };
}

/**
 * `meta` is JSON text, as in a stored record. Its `note_type` isn't set here, and the rows below
 * expect it to pass both as a clip and as a note.
 */
const clip = note({ meta: '{"source":{"type":"clip"}}' });
const board = note({ note_type: 'whiteboard' });

it.each<[string, Partial<NoteFilters>, PageNote, boolean]>([
  ['a note in the trash', {}, note({ is_deleted: 1 }), false],

  ['the tag itself', { tags: ['work'] }, note({ tags: ['work'] }), true],
  ['a tag below it', { tags: ['work'] }, note({ tags: ['work/meeting'] }), true],
  ['a tag that only begins alike', { tags: ['work'] }, note({ tags: ['workshop'] }), false],
  ['one of several tags', { tags: ['home', 'work'] }, note({ tags: ['work'] }), true],

  ['both choices of two', { pin: ['pinned', 'unpinned'] }, note({ is_pinned: 1 }), true],
  ['the other of two', { pin: ['unpinned'] }, note({ is_pinned: 1 }), false],

  ['a picture', { images: ['has'] }, note({ content: '![ [x] ![图](images/a.png)' }), true],
  ['a link', { images: ['has'] }, note({ content: 'wow! [a](b.png) ![c]() ![d' }), false],
  ['no picture', { images: ['none'] }, note({ content: 'text' }), true],

  ['23 hours ago, yesterday', { modified: ['today'] }, note({ updated_at: '2026-03-07 07:00:00' }), true],
  ['25 hours ago', { modified: ['today'] }, note({ updated_at: '2026-03-07 05:00:00' }), false],
  ['the longer time', { modified: ['today', '7d'] }, note({ updated_at: '2026-03-02 05:00:00' }), true],
  ['no readable time', { modified: ['30d'] }, note({ updated_at: 'soon' }), false],

  ['a clipped page', { type: ['clip'] }, clip, true],
  ['a clipped page as a note', { type: ['markdown'] }, clip, true],
  ['a page whose source is unreadable', { type: ['clip'] }, note({ meta: '{"source' }), false],
  ['a whiteboard', { type: ['markdown'] }, board, false],
  ['one of several types', { type: ['clip', 'whiteboard'] }, board, true],

  ['only one of two filters', { tags: ['work'], pin: ['pinned'] }, note({ tags: ['work'] }), false],
])('%s %o', (_case, filters, candidate, passes) => {
  // The fixed time is handed in, so the result doesn't depend on the day of the run.
  expect(filterNotes([candidate], { ...NO_FILTERS, ...filters }, NOW)).toEqual(passes ? [candidate] : []);
});
