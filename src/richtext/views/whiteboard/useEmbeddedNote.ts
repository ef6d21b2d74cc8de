import { useState } from 'react';
import type { PageNote } from '../../../../common/types/notes/note';
import { useLoadedNotes } from '../../../store/useAllNotes';
import { useStore } from '../../../store/useStore';
import { isWhiteboardNote } from '../../../utils/whiteboards/whiteboardContent';

/** The whiteboard that a reference names, in any window. It is missing only once all notes have been looked through. */
export function useEmbeddedNote(reference: string): {
  readonly note?: PageNote;
  readonly isMissing: boolean;
} {
  const listed = useStore(({ notes }) => findBoard(notes, reference));
  const all = useLoadedNotes(!listed);
  // A search that takes it out of the list must not close it.
  const [last, setLast] = useState(listed);
  if (listed && listed !== last) setLast(listed);

  const note = listed ?? findBoard(all ?? (last ? [last] : []), reference);
  return { note, isMissing: !note && all !== undefined };
}

/** On one that has become a text, nothing that is drawn could be saved. */
function findBoard(notes: readonly PageNote[], reference: string): PageNote | undefined {
  return notes.find(
    (note) =>
      (note.sync_id === reference || String(note.id) === reference) &&
      !note.is_deleted &&
      !note.deleted_at &&
      isWhiteboardNote(note),
  );
}
