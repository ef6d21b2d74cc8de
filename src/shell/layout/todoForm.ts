import { usePrefsStore } from '../../store/usePrefsStore';
import { type TodoFormValues, todoToFormValues } from '../../todos/form/todoFormValues';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';

/** What the dialog for a new todo starts with. Built each time it is needed, because "today" doesn't last. */
export function makeTodoForm(presets?: Partial<TodoFormValues> | null): TodoFormValues {
  const isDueToday = usePrefsStore.getState().todoDefaultDue === 'today';
  return {
    ...todoToFormValues(),
    due_date: isDueToday ? TodoTimeUtils.getTodayDateString() : '',
    ...presets,
  };
}
