import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { isBoard } from '../../store/main/notes/isBoard';
import { heldPicture } from '../../utils/dom/HeldPicture';
import { useOnceReady } from '../../utils/hooks/useOnceReady';

type NoteId = PageNote['id'] | null;

/**
 * Follows the selected note. A whiteboard takes a moment to draw itself, and until then the picture of the former note stays.
 * That note itself is left and saved at once.
 */
export function useShownNoteId(selectedId: NoteId, editor: RefObject<HTMLElement | null>) {
  const isNextBoard = isBoard(selectedId);
  const readyId = useOnceReady(selectedId, () =>
    isNextBoard ? heldPicture.hold(editor.current) : undefined,
  );
  const shownId = isNextBoard ? readyId : selectedId;
  const lastId = useRef<NoteId>(null);
  useLayoutEffect(() => {
    // The former note can also be chosen again before it has gone.
    const isDrawn = !isBoard(shownId) || shownId === lastId.current;
    if (isDrawn && shownId === selectedId) heldPicture.release();
    lastId.current = shownId;
  }, [shownId, selectedId]);
  return { shownId, isLeaving: shownId !== selectedId, onBoardShown: heldPicture.release };
}
