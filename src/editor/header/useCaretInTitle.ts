import { type RefObject, useEffect } from 'react';
import type { NoteEditing } from '../note/NoteEditing';
import { followPosition } from '../source/followPosition';

/** Writes a title that was changed elsewhere into its field: by itself the page would put the caret at its end. */
export function useCaretInTitle(editing: NoteEditing, field: RefObject<HTMLInputElement | null>): void {
  useEffect(
    () =>
      editing.store.subscribe(({ noteId, title }, before) => {
        const input = field.current;
        if (!input || noteId !== before.noteId || input.value === title) return;
        const { value, selectionStart, selectionEnd } = input;
        const follow = (position: number | null) => followPosition(position ?? 0, value, title);
        input.value = title;
        input.setSelectionRange(follow(selectionStart), follow(selectionEnd));
      }),
    [editing, field],
  );
}
