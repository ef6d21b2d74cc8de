import { type RefObject, useEffect, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { followScrolling, type ScrollFollower } from './followScrolling';
import { SectionJump } from './SectionJump';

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
  useEffect(() => {
    if (noteId === null || !editor.current) return;
    const { recents, setScrollPercent } = useRecentNotesStore.getState();
    const lastPlace = recents.find(({ id }) => id === noteId)?.scrollPercent ?? 0;
    const following = followScrolling(editor.current, lastPlace, (place) => setScrollPercent(noteId, place));
    follower.current = following;
    return () => following.stop();
  }, [editor, noteId]);
  return jump.jumpToSection;
}
