import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleTodoComplete } from '../../api/todos';
import { pause } from '../../utils/time/pause';
import { isRepeatNotStarted, isTodoCompleted } from '../../utils/todos/todoDates';

/** The progress bar and its figure finish their movement first. */
const PROGRESS_MS = 360;

interface Family {
  readonly parent: TodoRecord | undefined;
  readonly subtasks: readonly TodoRecord[];
  /** For a view that shows a repeating todo as done also after its due date has moved on. */
  readonly isDone?: (parent: TodoRecord) => boolean;
}

/** What a parent needs to be in step with its subtasks. One that waits for its next cycle is left alone. */
export function parentStep({
  parent,
  subtasks,
  isDone = isTodoCompleted,
}: Family): 'complete' | 'reopen' | null {
  if (!parent || subtasks.length === 0 || (isRepeatNotStarted(parent) && !isDone(parent))) return null;
  const areAllDone = subtasks.every((subtask) => subtask.is_completed);
  if (areAllDone === isDone(parent)) return null;
  return areAllDone ? 'complete' : 'reopen';
}

/**
 * Completes a parent whose subtasks are all done, and reopens one with an open subtask. Answers its new record, or null
 * when it was in step. `read` tells how things stand now: a tick may be taken back during the delay.
 */
export async function followSubtasks(read: () => Family): Promise<TodoRecord | null> {
  if (parentStep(read()) === 'complete') await pause(PROGRESS_MS);
  const family = read();
  return family.parent && parentStep(family) ? toggleTodoComplete(family.parent.id) : null;
}
