import { useMemo } from 'react';
import { useAllNotes } from '../../store/useAllNotes';
import { buildNoteDayIndex, type NoteDayIndex, useNoteCalendarStore } from './noteCalendar';

/** All notes by day. While they are not wanted, none are read. */
export function useNoteDayIndex(isWanted = true): NoteDayIndex {
  const notes = useAllNotes(isWanted);
  const byDay = useNoteCalendarStore((state) => state.byDay);
  return useMemo(() => (isWanted ? buildNoteDayIndex(notes, byDay) : new Map()), [isWanted, notes, byDay]);
}
