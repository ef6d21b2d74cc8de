import { isRecord } from '../../../common/isRecord';

type NoteId = string | number;

/** Ids come as numbers from the core and as text from addresses and tools. */
export function findNoteById<Note extends { readonly id: NoteId }>(
  notes: readonly Note[] | null | undefined,
  id: NoteId | null | undefined,
): Note | null {
  if (!isPresent(id) || !Array.isArray(notes)) return null;
  return notes.find((note) => String(note.id) === String(id)) ?? null;
}

/** The note that an AI context points at. */
export function contextNoteId(context: unknown): NoteId | null {
  if (!isRecord(context)) return null;
  return [context.selectedNoteId, context.currentNoteId].find(isPresent) ?? null;
}

function isPresent(id: unknown): id is NoteId {
  return (typeof id === 'string' && id !== '') || typeof id === 'number';
}
