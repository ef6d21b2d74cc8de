import { parseISO } from 'date-fns';
import { useEffect, useMemo, useState } from 'react';
import { dueDay } from '../../../common/dueDay';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { todayDateString } from '../../utils/todos/todoDates';
import { DayCell } from './DayCell';
import { DayFocusFigures } from './DayFocusFigures';
import { DayNoteChips } from './DayNoteChips';
import { DayTodoChips, DayTodoCount } from './DayTodoChips';
import { type DaySummary, DaySummaryDialog } from './dialogs/DaySummaryDialog';
import { NotePreviewDialog } from './dialogs/NotePreviewDialog';
import { hasFocusData, sumUpFocus } from './focusTimes';
import { MonthFrame } from './MonthFrame';
import { buildMonthGrid, type GridDay } from './monthGrid';
import { NO_DAY_NOTES, useNoteCalendarStore } from './noteCalendar';
import { useCalendarTodos } from './useCalendarTodos';
import { useDayDrops } from './useDayDrops';
import { useNoteDayIndex } from './useNoteDayIndex';

interface CalendarViewProps {
  /** Any day of the month to show. */
  readonly currentDate: Date;
  readonly onDateChange: (date: Date) => void;
  readonly selectedDate: Date | null;
  readonly onSelectedDateChange: (date: Date) => void;
  readonly onTodoSelect: (todo: TodoRecord) => void;
  readonly onTodoUpdated: () => void;
  /** Each change reloads the todos. */
  readonly refreshToken?: number;
  readonly showCompleted?: boolean;
  readonly viewMode?: 'todos' | 'notes' | 'focus';
}

/** One month, with the todos, the notes or the focus time of each day. */
export function CalendarView(props: CalendarViewProps) {
  const { currentDate, refreshToken = 0, showCompleted = false, viewMode = 'todos' } = props;
  // A string compares by value, so the grid is kept from render to render and built anew when the
  // date turns.
  const today = todayDateString();
  const days = useMemo(() => buildMonthGrid(currentDate, parseISO(today)), [currentDate, today]);
  // Four values in one string: a change of any gives a different trigger, while a new Date object
  // for the same moment does not.
  const refreshTrigger = [currentDate.getTime(), refreshToken, showCompleted, viewMode].join();
  const { todosByDay, completion, drag } = useCalendarTodos(refreshTrigger, props.onTodoUpdated);
  // Focus mode needs the notes as well, for the summary of a day.
  const notesByDay = useNoteDayIndex(viewMode !== 'todos');
  // Hooks have to run on every render, so other modes pass an empty list, for which nothing is
  // loaded.
  useNoteActivity(viewMode === 'notes' ? days : []);
  const drops = useDayDrops(drag);
  const [summary, setSummary] = useState<DaySummary | null>(null);
  // Kept apart from the summary, so closing a note that was opened from there returns to it.
  const [previewed, setPreviewed] = useState<PageNote | null>(null);

  const shownDays = days.map((day) => {
    const todos = todosByDay.get(day.key) ?? [];
    // Undefined outside focus mode, which also turns off the tint, the figures and the summary.
    const focus = viewMode === 'focus' ? sumUpFocus(todos, day.date) : undefined;
    return { day, todos, focus, notes: notesByDay.get(day.key) ?? NO_DAY_NOTES };
  });
  // At least 1, so a month without focus time divides 0 by 1 and not by 0. With a longest day of
  // 3600 seconds, one of 1800 gets the intensity 0.5.
  const peak = Math.max(1, ...shownDays.map(({ focus }) => focus?.focusTimeSeconds ?? 0));

  const select = ({ day, todos, focus, notes }: (typeof shownDays)[number]) => {
    props.onSelectedDateChange(day.date);
    props.onDateChange(day.date);
    // The date is already passed on here, so a day without focus data is still selected.
    if (!focus || !hasFocusData(focus)) return;
    const dueTodos = todos.filter((todo) => dueDay(todo.due_date) === day.key);
    setSummary({ ...focus, date: day.date, notes: notes.created, todos: dueTodos });
  };

  return (
    <>
      <MonthFrame>
        {shownDays.map((shown) => {
          const { day, todos, focus, notes } = shown;
          const dayTodos = { todos, day: day.date, showCompleted };
          return (
            <DayCell
              {...drops.dayProps(day.date)}
              key={day.key}
              day={day}
              selectedDate={props.selectedDate}
              isDraggedOver={drag.isDragOver(day.date)}
              intensity={focus && focus.focusTimeSeconds / peak}
              badge={viewMode === 'todos' && <DayTodoCount {...dayTodos} />}
              onSelect={() => select(shown)}
            >
              {viewMode === 'todos' && (
                <DayTodoChips {...dayTodos} completion={completion} drag={drag} onOpen={props.onTodoSelect} />
              )}
              {viewMode === 'notes' && <DayNoteChips notes={notes} drops={drops} onOpen={setPreviewed} />}
              {focus && <DayFocusFigures {...focus} />}
            </DayCell>
          );
        })}
      </MonthFrame>
      {summary && (
        <DaySummaryDialog summary={summary} onOpenNote={setPreviewed} onClose={() => setSummary(null)} />
      )}
      {previewed && <NotePreviewDialog note={previewed} onClose={() => setPreviewed(null)} />}
    </>
  );
}

/**
 * Loads the activity from the first to the last day of the grid, days of the neighbouring months
 * included. The effect depends on the two keys and not on the list, since a fresh empty list comes
 * with each render.
 */
function useNoteActivity(days: readonly GridDay[]): void {
  const from = days[0]?.key;
  const to = days.at(-1)?.key;
  useEffect(() => {
    if (from && to) void useNoteCalendarStore.getState().load(from, to, { force: true });
  }, [from, to]);
}
