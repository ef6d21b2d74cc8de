import { lazy, Suspense, useMemo, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { collectNoteTodoRefs } from '../../utils/links/todoScopes';
import type { NoteEditing } from '../note/NoteEditing';
import { useSettledContent } from '../note/useSettledContent';

const NoteDetailsPopover = lazy(() => import('./NoteDetailsPopover'));

/** What the button of a note's details shows and does, and their popover while it is open. */
export function useNoteDetails(editing: NoteEditing, note: PageNote) {
  const [opened, setOpened] = useState<{ readonly noteId: number; readonly anchor: HTMLElement } | null>(
    null,
  );
  // Set during rendering, so React renders again before the popover could show another note at the
  // old anchor.
  if (opened && opened.noteId !== note.id) setOpened(null);

  const { id, sync_id } = note;
  const content = useSettledContent(editing);
  const { todos } = useTodoCache();
  // Depends on the ids and not on `note`, so a new object for the same note costs no new search.
  const hasTodos = useMemo(
    () => collectNoteTodoRefs({ id, sync_id, content }, todos).hasReferences,
    [id, sync_id, content, todos],
  );

  return {
    button: {
      isOpen: opened !== null,
      hasTodos,
      toggle: (anchor: HTMLElement) => setOpened(opened ? null : { noteId: id, anchor }),
    },
    popover: opened && (
      <Suspense>
        <NoteDetailsPopover
          editing={editing}
          note={note}
          anchorEl={opened.anchor}
          onClose={() => setOpened(null)}
        />
      </Suspense>
    ),
  };
}
