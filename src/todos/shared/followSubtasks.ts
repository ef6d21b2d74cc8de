import type { TodoRecord } from '../../../common/types/todos/todo';
import { tickTodo } from '../../store/todos/ticks';
import { pause } from '../../utils/time/pause';
import { isRepeatNotStarted, isTodoCompleted } from '../../utils/todos/todoDates';

/** The progress bar and its figure finish their movement first. */
const PROGRESS_MS = 360;

interface Family {
  readonly parent: TodoRecord | undefined;
  readonly subtasks: readonly TodoRecord[];
}

/** What a parent needs to be in step with its subtasks. While it waits for its next cycle, they are ticked for that. */
export function parentStep({ parent, subtasks }: Family): 'complete' | 'reopen' | null {
  if (!parent || subtasks.length === 0 || isRepeatNotStarted(parent)) return null;
  const areAllDone = subtasks.every((subtask) => subtask.is_completed);
  if (areAllDone === isTodoCompleted(parent)) return null;
  return areAllDone ? 'complete' : 'reopen';
}

/** All were ticked before the parent's day. No further tick will complete it, so it needs a button of its own. */
export function isPrepared(
  parent: TodoRecord,
  subtasks: readonly TodoRecord[],
  busyIds: ReadonlySet<number>,
): boolean {
  return parentStep({ parent, subtasks }) === 'complete' && !subtasks.some(({ id }) => busyIds.has(id));
}

/**
 * Completes a parent whose subtasks are all done, and reopens one with an open subtask. Answers its new record, or null
 * when it was in step. `read` tells how things stand now: a tick may be taken back during the delay.
 */
export async function followSubtasks(read: () => Family): Promise<TodoRecord | null> {
  if (parentStep(read()) === 'complete') await pause(PROGRESS_MS);
  const family = read();
  return family.parent && parentStep(family) ? tickTodo(family.parent.id) : null;
}
