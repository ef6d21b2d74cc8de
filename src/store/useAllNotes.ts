import { useEffect, useState } from 'react';
import type { PageNote } from '../../common/types/notes/note';
import { findBridge } from '../api/bridge';
import { gatherCalls } from '../utils/time/gatherCalls';
import { readAllNotes } from './main/notes/AllNotes';
import { keepUnchanged } from './main/notes/noteList';
import { useStore } from './useStore';

/**
 * Every note outside the trash, in any window and whatever its list shows. They are read when they become wanted, and
 * again whenever the page hears of a change. Until the core has first answered, the notes of the list stand in.
 */
export function useAllNotes(isWanted = true): readonly PageNote[] {
  return useLoadedNotes(isWanted) ?? useStore.getState().notes;
}

/** The same, but nothing until the core has first answered. */
export function useLoadedNotes(isWanted = true): readonly PageNote[] | undefined {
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
    const readSoon = gatherCalls(read);
    const core = findBridge()?.notes;
    const endings = [
      useStore.subscribe((now, before) => now.notes !== before.notes && readSoon()),
      // The list takes no notice of notes that its search has left out.
      core?.onNoteUpdated?.(() => readSoon()),
      core?.onNoteDeleted?.(() => readSoon()),
    ];
    return () => {
      isHeard = false;
      readSoon.cancel();
      for (const end of endings) end?.();
    };
  }, [isWanted]);
  return notes;
}
