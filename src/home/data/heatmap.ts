import { parseISO, subDays } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { NoteActivityCounts, PageNote } from '../../../common/types/notes/note';
import type { LocalDay } from '../../../common/types/stored';
import { parseStoredTime } from '../../utils/time/storedTimes';
import { oncePerNote } from './remembered';

export interface HeatmapDay {
  readonly date: LocalDay;
  readonly count: number;
}

export const HEATMAP_DAYS = 182;

/** In px. */
export const HEATMAP_CELL = { size: 14, gap: 3 } as const;

/** The days on which a note was written and last changed. */
const daysOf = oncePerNote(({ created_at, updated_at }) =>
  [...new Set([created_at, updated_at])].flatMap((time) => {
    const moment = parseStoredTime(time);
    return moment ? localDay(moment) : [];
  }),
);

/** Stands in for the core's record of changes, which knows every edit. */
export function countFromNotes(notes: readonly PageNote[]): NoteActivityCounts {
  const counts: Record<LocalDay, number> = {};
  for (const note of notes) {
    if (!note.is_deleted) for (const day of daysOf(note)) counts[day] = (counts[day] ?? 0) + 1;
  }
  return counts;
}

export function notesOfDay(notes: readonly PageNote[], day: LocalDay): readonly PageNote[] {
  return notes.filter((note) => !note.is_deleted && daysOf(note).includes(day));
}

/** Oldest first, the last one today. */
export function listHeatmapDays(counts: NoteActivityCounts, today: Date): readonly HeatmapDay[] {
  return Array.from({ length: HEATMAP_DAYS }, (_, index) => {
    const date = localDay(subDays(today, HEATMAP_DAYS - 1 - index));
    return { date, count: counts[date] ?? 0 };
  });
}

/** As many weeks as fit, each a column from Sunday on. A width of 0 is one that isn't known yet. */
export function fitHeatmap(days: readonly HeatmapDay[], width: number) {
  const fitting = Math.floor((width + HEATMAP_CELL.gap) / (HEATMAP_CELL.size + HEATMAP_CELL.gap)) || 13;
  const weeks = Math.min(Math.floor(days.length / 7), Math.max(8, fitting));
  const length = (weeks - 1) * 7 + (weekdayOf(days.at(-1)) ?? 6) + 1;
  const shown = length > 0 ? days.slice(-length) : days;
  const blanks = weekdayOf(shown[0]) ?? 0;
  return { shown, blanks, columns: Math.ceil((blanks + shown.length) / 7) };
}

function weekdayOf(day: HeatmapDay | undefined): number | undefined {
  return day && parseISO(day.date).getDay();
}
