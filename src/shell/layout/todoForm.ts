import type { NewTodo } from '../../../common/types/todo';
import { usePrefsStore } from '../../store/usePrefsStore';
import { TodoTimeUtils } from '../../utils/todoTimes';

/** A new todo as its dialog edits it. */
export interface TodoForm {
  readonly content: string;
  readonly description: string;
  readonly is_important: boolean;
  readonly is_urgent: boolean;
  /** Local, as YYYY-MM-DD and HH:MM. Both can be "". */
  readonly due_date: string;
  readonly due_time: string;
  readonly repeat_type: NonNullable<NewTodo['repeat_type']>;
  readonly repeat_interval: number;
  readonly repeat_days: string;
  /** Parted by commas. */
  readonly tags: string;
}

/** Built each time it is needed, because "today" doesn't last. */
export function makeTodoForm(presets?: Partial<TodoForm> | null): TodoForm {
  const isDueToday = usePrefsStore.getState().todoDefaultDue === 'today';
  return {
    content: '',
    description: '',
    is_important: false,
    is_urgent: false,
    due_date: isDueToday ? TodoTimeUtils.getTodayDateString() : '',
    due_time: '',
    repeat_type: 'none',
    repeat_interval: 1,
    repeat_days: '',
    tags: '',
    ...presets,
  };
}

export function toNewTodo({ due_date, due_time, ...fields }: TodoForm): NewTodo {
  return { ...fields, due_date: TodoTimeUtils.toUTC(due_date, due_time) };
}
