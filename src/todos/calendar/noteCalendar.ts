/*
 * Sorts notes by the days on which they were written and edited. The store loads the edits of a
 * range of days from the core, and buildNoteDayIndex joins them with the times that the notes
 * carry themselves. The index is a pure result of both and has to be built again when either
 * changes. Days are local days throughout, and the times read from a note are remembered per
 * record.
 */
import { format } from 'date-fns';
import { create } from 'zustand';
import { localDay } from '../../../common/dueDay';
import type { PageNote } from '../../../common/types/notes/note';
import type { LocalDay } from '../../../common/types/stored';
import { getNoteActivityRangeApi } from '../../api/notes';
import { parseStoredTime } from '../../utils/time/storedTimes';

/** The `sync_id`s of the notes that were edited on each day. */
type EditsByDay = Readonly<Record<LocalDay, readonly string[]>>;

interface NoteCalendarState {
  readonly byDay: EditsByDay;
  /** The range that `byDay` covers. */
  readonly rangeKey: string;
  load(from: LocalDay, to: LocalDay, options?: { readonly force?: boolean }): Promise<void>;
}

/** What the core's change log knows of the shown month. A note itself tells only of its last change. */
export const useNoteCalendarStore = create<NoteCalendarState>()((set, get) => ({
  byDay: {},
  rangeKey: '',
  // Does nothing when the range is the one already held, unless forced.
  load: async (from, to, { force = false } = {}) => {
    const rangeKey = `${from}~${to}`;
    if (!force && rangeKey === get().rangeKey) return;
    try {
      // The edits and their range are set together and only after a successful read. A failure
      // thus keeps the old pair, and the next call for the new range tries again.
      set({ byDay: (await getNoteActivityRangeApi(from, to)) ?? {}, rangeKey });
    } catch (error) {
      console.warn('[日历] 读取笔记活动失败:', error);
    }
  },
}));

export interface DayNotes {
  /** The earliest first. */
  readonly created: readonly PageNote[];
  /** Without those that were written on the day. */
  readonly edited: readonly PageNote[];
}

export type NoteDayIndex = ReadonlyMap<LocalDay, DayNotes>;

/**
 * One shared object, so that a reader can tell a day without notes by identity.
 */
export const NO_DAY_NOTES: DayNotes = { created: [], edited: [] };

/**
 * A note written on the 3rd, logged as edited on the 3rd, 4th and 5th and last updated on the 5th
 * is listed as created on the 3rd and as edited on the 4th and 5th, once each.
 */
export function buildNoteDayIndex(notes: readonly PageNote[], byDay: EditsByDay = {}): NoteDayIndex {
  const live = notes.filter((note) => !note.is_deleted).map(readTimes);
  const bySyncId = new Map(live.map((entry) => [entry.note.sync_id, entry]));
  // The edits are a Set because the log and the note's own update time can both name the same day.
  const days = new Map<LocalDay, { created: PageNote[]; edited: Set<PageNote> }>();
  // Call it only when a note is about to be added, since it creates the day. That way no day in
  // the index is empty.
  const entryOf = (day: LocalDay) => {
    const entry = days.get(day) ?? { created: [], edited: new Set() };
    days.set(day, entry);
    return entry;
  };
  // An id from the log may belong to a deleted or unknown note. It then finds no entry and is
  // skipped.
  const addEdit = (day: LocalDay | null, edit: NoteTimes | undefined) => {
    if (day && edit && day !== edit.createdDay) entryOf(day).edited.add(edit.note);
  };

  // Sorting a copy by time is what puts each day's created notes in order. A note without any
  // readable time has no day and is left out.
  for (const { note, createdDay } of live.toSorted((a, b) => a.time - b.time)) {
    if (createdDay) entryOf(createdDay).created.push(note);
  }
  for (const [day, ids] of Object.entries(byDay)) for (const id of ids) addEdit(day, bySyncId.get(id));
  for (const entry of live) addEdit(entry.updatedDay, entry);
  return new Map([...days].map(([day, { created, edited }]) => [day, { created, edited: [...edited] }]));
}

/** When the note counts as written. */
export function noteActivityDate(note: PageNote): Date | null {
  return parseStoredTime(note.created_at) ?? parseStoredTime(note.updated_at);
}

export function formatTimeHHMM(date: Date | null): string {
  return date ? format(date, 'HH:mm') : '';
}

interface NoteTimes {
  readonly note: PageNote;
  readonly time: number;
  readonly createdDay: LocalDay | null;
  readonly updatedDay: LocalDay | null;
}

/** Reading the times is most of the work, and a record never changes. */
const knownTimes = new WeakMap<PageNote, NoteTimes>();

/**
 * The cache goes by object identity, so a changed note has to arrive as a new object to be read
 * again. The weak keys let replaced records go.
 */
function readTimes(note: PageNote): NoteTimes {
  const known = knownTimes.get(note);
  if (known) return known;
  const created = noteActivityDate(note);
  const updated = parseStoredTime(note.updated_at);
  const times = {
    note,
    time: created?.getTime() ?? 0,
    createdDay: created && localDay(created),
    updatedDay: updated && localDay(updated),
  };
  knownTimes.set(note, times);
  return times;
}
