import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { SCROLL_STEP, useRecentNotesStore } from '../../store/useRecentNotesStore';
import { followScrolling, type ScrollFollower } from './followScrolling';
import { SectionJump } from './SectionJump';

/** The list of recent notes takes no notice of small moves, which are several lines in a long note. */
const exactPlaces = new Map<PageNote['id'], number>();

/**
 * Remembers how far the shown note is scrolled, brings it back there when it is shown again, and answers how to jump to a section.
 * Only the main window remembers: elsewhere there is no `note`.
 */
export function useReadingPlace(
  editor: RefObject<Element | null>,
  note: Pick<PageNote, 'id' | 'note_type'> | null | undefined,
): SectionJump['jumpToSection'] {
  const follower = useRef<ScrollFollower>(undefined);
  const [jump] = useState(
    () =>
      new SectionJump(
        () => editor.current,
        () => follower.current?.stopRestoring(),
      ),
  );
  useEffect(() => () => jump.cancel(), [jump]);

  const noteId = note && note.note_type !== 'whiteboard' ? note.id : null;
  useLayoutEffect(() => {
    if (noteId === null || !editor.current) return;
    const following = followScrolling(editor.current, findLastPlace(noteId), (place) => {
      exactPlaces.set(noteId, place);
      useRecentNotesStore.getState().setScrollPercent(noteId, place);
    });
    follower.current = following;
    return () => following.stop();
  }, [editor, noteId]);
  return jump.jumpToSection;
}

function findLastPlace(noteId: PageNote['id']): number {
  const recent = useRecentNotesStore.getState().recents.find(({ id }) => id === noteId);
  if (!recent) return 0;
  const exact = exactPlaces.get(noteId) ?? 0;
  // It may come from an earlier visit, before the note was taken out of the list.
  return Math.abs(exact - recent.scrollPercent) < SCROLL_STEP ? exact : recent.scrollPercent;
}
