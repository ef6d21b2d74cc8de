type Id = number | string;

/**
 * Which note is open after some were removed: the same when it is left, otherwise the preferred one, otherwise the next
 * in the list, otherwise the nearest before it. A preference for null closes the note.
 */
export function pickNextNoteId<NoteId extends Id>(
  notes: readonly { readonly id: NoteId }[],
  currentId: NoteId | null,
  removedIds: readonly Id[],
  preferredId?: Id | null,
): NoteId | null {
  const removed = new Set(removedIds.map(String));
  if (!removed.has(String(currentId))) return currentId;
  if (preferredId === null) return null;

  const isLeft = (note: { readonly id: NoteId }) => !removed.has(String(note.id));
  const preferred = notes.find((note) => String(note.id) === String(preferredId));
  if (preferred && isLeft(preferred)) return preferred.id;

  const position = notes.findIndex((note) => String(note.id) === String(currentId));
  const neighbour =
    notes.slice(position + 1).find(isLeft) ?? notes.slice(0, Math.max(position, 0)).findLast(isLeft);
  return neighbour?.id ?? null;
}
