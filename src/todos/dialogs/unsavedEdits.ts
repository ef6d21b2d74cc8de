import type { TodoRecord, TodoTexts } from '../../../common/types/todos/todo';
import { keepWaitingWords, readWaitingWords } from '../../store/waitingWords';
import { type TodoFormValues, takeChanged, todoToFormValues } from '../form/todoFormValues';
import { type EditState, startEditState } from './editState';

/** What stands in the dialog of a todo, and not yet in the todo. */
interface UnsavedEdit {
  readonly typed: Partial<TodoFormValues>;
  readonly base: TodoTexts;
  readonly newSubtask: string;
  readonly unsavedSubtasks: readonly string[];
}

type UnsavedEdits = Readonly<Record<TodoRecord['id'], UnsavedEdit>>;

const PLACE = 'todo edits';

/** A crash can have ended the dialog of this todo. Then all that was typed there stands in it again. */
export function resumeEditState(todo: TodoRecord): EditState {
  const state = startEditState(todo);
  // Without an entry both parts spread to nothing, and the fresh state stands as it is.
  const { typed, ...edit } = readEdits()[todo.id] ?? {};
  return { ...state, ...edit, values: { ...state.values, ...typed } };
}

export function keepUnsavedEdit(state: EditState): void {
  const { todo, values, base, newSubtask, unsavedSubtasks } = state;
  const typed = takeChanged(values, todoToFormValues(todo));
  const isUnsaved = Object.keys(typed).length > 0 || newSubtask !== '' || unsavedSubtasks.length > 0;
  write(todo.id, isUnsaved ? { typed, base, newSubtask, unsavedSubtasks } : undefined);
}

export function forgetUnsavedEdit(id: TodoRecord['id']): void {
  write(id, undefined);
}

function write(id: TodoRecord['id'], edit: UnsavedEdit | undefined): void {
  const { [id]: _former, ...others } = readEdits();
  const edits = edit ? { ...others, [id]: edit } : others;
  keepWaitingWords(PLACE, Object.keys(edits).length > 0 ? JSON.stringify(edits) : '');
}

function readEdits(): UnsavedEdits {
  try {
    // Text that cannot be parsed counts as no edits, so the dialog still opens.
    return JSON.parse(readWaitingWords(PLACE) || '{}');
  } catch (error) {
    console.warn('[todos] 未保存的修改无法读取:', error);
    return {};
  }
}
