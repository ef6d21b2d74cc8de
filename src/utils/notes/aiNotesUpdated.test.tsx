/*
 * Listens on the window for the event and compares the detail it carries, first for plain lists of
 * ids, then for tool calls. The listener is added with an empty record before each test and
 * removed after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { emitAiNotesUpdated, emitAiNotesUpdatedFor } from './aiNotesUpdated';

const hear = vi.fn((event: Event) => event instanceof CustomEvent && event.detail);

beforeEach(() => {
  hear.mockClear();
  window.addEventListener('ai-notes-updated', hear);
});
afterEach(() => window.removeEventListener('ai-notes-updated', hear));

it('names each note once, as text', () => {
  emitAiNotesUpdated([7, '7', null, 'abc']);
  emitAiNotesUpdated([null]);
  emitAiNotesUpdated(undefined);
  // Three calls, one event: 7 and '7' are the same as text, and a list without usable ids sends
  // nothing.
  expect(hear.mock.results.map(({ value }) => value)).toEqual([{ noteIds: ['7', 'abc'] }]);
});

it.each([
  [{ name: 'create_todo', args: { embed_in_note: true, source_note_id: 3 } }, ['3']],
  [{ name: 'edit_note', args: { id: 4 } }, ['4']],
  [{ name: 'edit_notes', args: { edits: [{ id: 5 }, {}, { id: 'x' }] } }, ['5', 'x']],
])('knows the notes that %j changed', (toolCall, noteIds) => {
  emitAiNotesUpdatedFor(toolCall);
  expect(hear).toHaveReturnedWith({ noteIds });
});

// create_todos touches a note only when embed_in_note is set, which it isn't here.
it.each([
  null,
  { name: 'create_todos', args: { source_note_id: 3 } },
  { name: 'edit_notes', args: { edits: 5 } },
])('is silent after %j', (toolCall) => {
  emitAiNotesUpdatedFor(toolCall);
  expect(hear).not.toHaveBeenCalled();
});
