/*
 * Keeps the tasks that this page is running, one for each action id, and tells subscribers when a
 * task starts, changes phase or ends. A task begins as generating and moves either to cancelling,
 * through cancel, or to committing, through beginCommit. Whoever starts a task must dispose of it,
 * or the same card can't be started again.
 */
import type { CancellableTask } from '../../utils/whiteboards/whiteboardAiRequests';

/** Only "generating" can be stopped. */
export type TaskPhase = 'generating' | 'cancelling' | 'committing';

export const STOPPED_MESSAGE = '已停止生成';

const tasks = new Map<string, ActionTask>();
const listeners = new Set<() => void>();

/** The work of this page on one confirmed card. */
export class ActionTask implements CancellableTask {
  private currentPhase: TaskPhase = 'generating';
  private readonly stop = new AbortController();

  constructor(
    private readonly actionId: string,
    private readonly onCancel?: () => unknown,
  ) {}

  get phase(): TaskPhase {
    return this.currentPhase;
  }

  get signal(): AbortSignal {
    return this.stop.signal;
  }

  /**
   * An arrow property, so that it can be handed on without its task and still work.
   */
  readonly throwIfCancelled = (): void => {
    if (this.signal.aborted) throw Object.assign(new Error(STOPPED_MESSAGE), { name: 'AbortError' });
  };

  /**
   * The last point at which a stop counts: a stopped task throws here, and after it cancel answers
   * false.
   */
  readonly beginCommit = (): void => {
    this.throwIfCancelled();
    this.currentPhase = 'committing';
    announce();
  };

  /** Whether it could still be stopped. */
  cancel(): boolean {
    // Only the first call gets through: a second one finds the phase at cancelling and answers
    // false.
    if (this.currentPhase !== 'generating') return false;
    this.currentPhase = 'cancelling';
    this.stop.abort();
    // Called from a promise, so that a missing onCancel is skipped and one that throws or rejects
    // is only logged. The task counts as stopped either way.
    Promise.resolve()
      .then(this.onCancel)
      .catch((error) => console.warn('停止操作失败:', error));
    announce();
    return true;
  }

  dispose(): void {
    // A late second call must not remove a newer task that was started under the same id.
    if (tasks.get(this.actionId) !== this) return;
    tasks.delete(this.actionId);
    announce();
  }
}

export function startActionTask(
  actionId: string,
  { onCancel }: { readonly onCancel?: () => unknown } = {},
): ActionTask {
  if (tasks.has(actionId)) throw new Error('该任务正在执行');
  const task = new ActionTask(actionId, onCancel);
  tasks.set(actionId, task);
  announce();
  return task;
}

/** Null for a card that another window runs. */
export function actionTaskPhase(actionId: string): TaskPhase | null {
  return tasks.get(actionId)?.phase ?? null;
}

export function cancelActionTask(actionId: string): boolean {
  return tasks.get(actionId)?.cancel() ?? false;
}

export function subscribeActionTasks(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

function announce(): void {
  for (const listener of listeners) listener();
}
