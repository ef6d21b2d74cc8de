import { useEffect, useState } from 'react';
import type { PageNote } from '../../common/types/note';
import { readAllNotes } from './main/notes/AllNotes';
import { keepUnchanged } from './main/notes/noteList';
import { useStore } from './useStore';

/**
 * Every note outside the trash, in any window and whatever its list shows. They are read when they become wanted, and
 * again whenever the page hears of a change. Until the core has first answered, the notes of the list stand in.
 */
export function useAllNotes(isWanted = true): readonly PageNote[] {
  const [notes, setNotes] = useState<readonly PageNote[]>();
  useEffect(() => {
    if (!isWanted) return;
    let isHeard = true;
    const read = () =>
      readAllNotes().then(
        (all) => isHeard && setNotes((known = []) => keepUnchanged(known, all)),
        (error) => console.warn('读取全部笔记失败:', error),
      );
    void read();
    const stop = useStore.subscribe((now, before) => now.notes !== before.notes && read());
    return () => {
      isHeard = false;
      stop();
    };
  }, [isWanted]);
  return notes ?? useStore.getState().notes;
}
