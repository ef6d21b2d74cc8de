import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { startOfDay } from 'date-fns';
import { useEffect, useMemo } from 'react';
import { localDay } from '../../../../common/dueDay';
import { isTodoDoneOnDay } from '../../../utils/todos/todoDates';
import { TodoList } from '../../list/TodoList';
import type { TodoListHost } from '../../list/TodoListBody';
import { useAllTodos } from '../../shared/useAllTodos';
import { buildTodoDayIndex } from '../todoDays';
import { DayPanelHead } from './DayPanelHead';

const RELOAD_MS = 60_000;

/**
 * The panel sets the source day of a drag itself, so callers can't pass one.
 */
interface CalendarDayTodosPanelProps extends Omit<TodoListHost, 'dragSourceDate' | 'isDraggable'> {
  /** Without one, today. */
  readonly selectedDate: Date | null;
  /** Each change reloads. */
  readonly refreshToken?: number;
  readonly showCompleted?: boolean;
}

/** The todos of the day that is selected in the calendar. */
export function CalendarDayTodosPanel(props: CalendarDayTodosPanelProps) {
  const { selectedDate, refreshToken = 0, showCompleted = false, ...host } = props;
  // A number compares by value, so the Date made from it stays the same object until the day
  // changes. A new Date on each render would defeat the memos below.
  const midnight = startOfDay(selectedDate ?? new Date()).getTime();
  const day = useMemo(() => new Date(midnight), [midnight]);
  const todos = useDayTodos(day, refreshToken, showCompleted);
  const pending = todos.filter((todo) => !isTodoDoneOnDay(todo, day));
  const urgent = pending.filter((todo) => todo.is_urgent).length;

  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <DayPanelHead day={day}>
        <Chip size="small" label={`总计 ${todos.length}`} />
        <Chip
          size="small"
          color="success"
          variant="outlined"
          label={`已完成 ${todos.length - pending.length}`}
        />
        <Chip size="small" color="primary" label={`待办 ${pending.length}`} />
        {urgent > 0 && <Chip size="small" color="error" variant="outlined" label={`紧急 ${urgent}`} />}
      </DayPanelHead>
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <TodoList
          {...host}
          isExternalData
          externalTodos={todos}
          showCompleted={showCompleted}
          sortBy="createdAt"
          dragSourceDate={day}
        />
      </Box>
    </Box>
  );
}

function useDayTodos(day: Date, refreshToken: number, showCompleted: boolean) {
  // Joined into one string, so that a change of the day, the token or the switch gives a new
  // trigger, while a mere render gives an equal one.
  const trigger = [day.getTime(), refreshToken, showCompleted].join();
  const { todos, reload } = useAllTodos(trigger, (error) => console.error('获取Todo失败:', error));
  useEffect(() => {
    // Picks up changes made elsewhere while the panel stays open. The timer is cleared on unmount
    // and whenever reload is replaced, so two never run side by side.
    const timer = setInterval(reload, RELOAD_MS);
    return () => clearInterval(timer);
  }, [reload]);

  const index = useMemo(() => buildTodoDayIndex(todos), [todos]);
  return useMemo(
    () => (index.get(localDay(day)) ?? []).filter((todo) => showCompleted || !isTodoDoneOnDay(todo, day)),
    [index, day, showCompleted],
  );
}
