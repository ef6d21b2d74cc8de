import type { TodoRecord } from '../../../common/types/todos/todo';
import { isRepeatNotStarted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { keepTyped, type TodoFormValues, todoToFormValues } from '../form/todoFormValues';
import type { FieldErrors } from '../form/todoValidation';

/** What the edit dialog holds. */
export interface EditState {
  /** The newest record that the dialog knows. */
  readonly todo: TodoRecord;
  readonly values: TodoFormValues;
  readonly errors: FieldErrors;
  readonly subtasks: readonly TodoRecord[];
  /** What stands in the field for the next subtask. */
  readonly newSubtask: string;
  /** Those that are on their way, or were refused, in their order. */
  readonly unsavedSubtasks: readonly string[];
  /** The subtask whose tick is being stored. */
  readonly togglingId: number | null;
  /** What is happening to the todo itself. */
  readonly activity: 'saving' | 'completing' | 'deleting' | null;
}

export function startEditState(todo: TodoRecord): EditState {
  return {
    todo,
    values: todoToFormValues(todo),
    errors: {},
    subtasks: [],
    newSubtask: '',
    unsavedSubtasks: [],
    togglingId: null,
    activity: null,
  };
}

/** Completing a repeating todo moves its due date, and saving must not write the old one back. */
export function withNewerRecord({ todo, values }: EditState, newer: TodoRecord): Partial<EditState> {
  return { todo: newer, values: keepTyped(values, todoToFormValues(todo), todoToFormValues(newer)) };
}

/** Also for a repeating todo that has moved on to its next day: here today's tick can be taken back. */
export function isDoneToday(todo: TodoRecord): boolean {
  return isTodoDoneOnDay(todo, new Date());
}

/** Why the todo can't be completed now. Reopening is never refused. */
export function findCompletionLock(todo: TodoRecord, subtasks: readonly TodoRecord[]): string | undefined {
  if (isDoneToday(todo)) return undefined;
  if (isRepeatNotStarted(todo)) return '下一周期尚未到达';
  return subtasks.some((subtask) => !subtask.is_completed) ? '请先完成全部子任务' : undefined;
}
