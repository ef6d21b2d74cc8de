import { textsOfTodo } from '../../../common/textsOfTodo';
import type { TodoRecord, TodoTexts } from '../../../common/types/todos/todo';
import { isRepeatNotStarted, isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { keepTyped, type TodoFormValues, todoToFormValues } from '../form/todoFormValues';
import type { FieldErrors } from '../form/todoValidation';

/** What the edit dialog holds. */
export interface EditState {
  /** The newest record that the dialog knows. */
  readonly todo: TodoRecord;
  readonly values: TodoFormValues;
  /** The stored texts from which those in the fields went on. */
  readonly base: TodoTexts;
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
    base: textsOfTodo(todo),
    errors: {},
    subtasks: [],
    newSubtask: '',
    unsavedSubtasks: [],
    togglingId: null,
    activity: null,
  };
}

/** Completing a repeating todo moves its due date, and saving must not write the old one back. */
export function withNewerRecord(state: EditState, newer: TodoRecord): Partial<EditState> {
  return followRecord(state, newer, todoToFormValues(state.todo), state.base);
}

/** The record may hold more than was sent: what others have written meanwhile. */
export function withSavedRecord(
  state: EditState,
  saved: TodoRecord,
  sent: TodoFormValues,
): Partial<EditState> {
  return followRecord(state, saved, sent, sent);
}

function followRecord(
  { values }: EditState,
  newer: TodoRecord,
  older: TodoFormValues,
  base: TodoTexts,
): Partial<EditState> {
  const stored = textsOfTodo(newer);
  const follow = (name: keyof TodoTexts) => (values[name] === older[name] ? stored : base)[name];
  return {
    todo: newer,
    values: keepTyped(values, older, todoToFormValues(newer)),
    base: { content: follow('content'), description: follow('description'), tags: follow('tags') },
  };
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
