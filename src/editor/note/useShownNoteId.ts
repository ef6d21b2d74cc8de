import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { HeldPicture } from '../../utils/dom/HeldPicture';
import { useOnceReady } from '../../utils/hooks/useOnceReady';
import { findNoteById } from '../../utils/notes/noteLookup';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';

type NoteId = PageNote['id'] | null;

/**
 * Follows the selected note. A whiteboard takes a moment to draw itself, and until then the picture of the former note stays.
 * That note itself is left and saved at once.
 */
export function useShownNoteId(selectedId: NoteId, editor: RefObject<HTMLElement | null>) {
  const [picture] = useState(() => new HeldPicture());
  const isNextBoard = isBoard(selectedId);
  const readyId = useOnceReady(selectedId, () => (isNextBoard ? picture.hold(editor.current) : undefined));
  const shownId = isNextBoard ? readyId : selectedId;
  const lastId = useRef(shownId);
  useLayoutEffect(() => {
    // The former note can also be chosen again before it has gone.
    const isDrawn = !isBoard(shownId) || shownId === lastId.current;
    if (isDrawn && shownId === selectedId) picture.release();
    lastId.current = shownId;
  }, [picture, shownId, selectedId]);
  return { shownId, isLeaving: shownId !== selectedId, onBoardShown: picture.release };
}

function isBoard(id: NoteId): boolean {
  const note = findNoteById(useStore.getState().notes, id);
  return note !== null && isWhiteboardNote(note);
}
