import { createStore } from 'zustand';
import { Errands } from '../../../common/Errands';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchSubtasksForParents } from '../../api/todos';
import { tickTodo } from '../../store/todos/ticks';
import { reportFailure } from '../../ui/notify/notify';
import { followSubtasks, parentStep } from './followSubtasks';
import type { TwoClickCompletion } from './TwoClickCompletion';

export interface SubtaskEffects {
  readonly celebrate: TwoClickCompletion['celebrate'];
  /** A parent was completed or reopened. */
  readonly reload: () => unknown;
  /** A subtask was toggled: tell the host. */
  readonly onChanged?: () => void;
  /** After a failed load no subtasks are shown, in place of those from before. */
  readonly emptiesOnFailure?: boolean;
}

interface SubtaskState {
  /** By the `sync_id` of the parent. */
  readonly byParent: ReadonlyMap<string, readonly TodoRecord[]>;
  readonly busyIds: ReadonlySet<number>;
}

export const NO_SUBTASKS: readonly TodoRecord[] = [];

/** The subtasks of the todos that a view shows. A tick shows at once, and the parent follows it. */
export class ShownSubtasks {
  readonly state = createStore<SubtaskState>(() => ({ byParent: new Map(), busyIds: new Set() }));
  private parents = new Map<string, TodoRecord>();
  private generation = 0;
  /** What was ticked here since the last load began, which that load may not know. */
  private ticked = new Map<number, TodoRecord>();
  /** Parents follow one after the other, or two quick ticks would toggle one twice. */
  private readonly following = new Errands();

  constructor(private readonly effects: () => SubtaskEffects) {}

  async load(todos: readonly TodoRecord[]): Promise<void> {
    this.parents = new Map(todos.filter((todo) => todo.sync_id).map((todo) => [todo.sync_id, todo]));
    this.ticked = new Map([...this.ticked].filter(([id]) => this.state.getState().busyIds.has(id)));
    this.generation += 1;
    const own = this.generation;
    try {
      const subtasks = this.parents.size > 0 ? await fetchSubtasksForParents([...this.parents.keys()]) : [];
      if (own === this.generation) this.show(subtasks);
    } catch (error) {
      console.error('批量获取子任务失败:', error);
      if (own === this.generation && this.effects().emptiesOnFailure) this.show([]);
    }
  }

  readonly toggle = async (subtask: TodoRecord): Promise<void> => {
    const parentId = parentOf(subtask);
    if (!parentId || this.state.getState().busyIds.has(subtask.id)) return;
    this.setBusy(subtask.id, true);
    this.replace({ ...subtask, is_completed: subtask.is_completed ? 0 : 1 });
    try {
      this.replace({ ...subtask, ...(await tickTodo(subtask.id)) });
      await this.following.run(() => this.letParentFollow(parentId));
      this.effects().onChanged?.();
    } catch (error) {
      this.replace(subtask);
      reportFailure(error, '更新子任务');
    } finally {
      this.setBusy(subtask.id, false);
    }
  };

  private async letParentFollow(parentId: string): Promise<void> {
    const read = () => ({ parent: this.parents.get(parentId), subtasks: this.subtasksOf(parentId) });
    const follow = async () => {
      const parent = await followSubtasks(read);
      if (!parent) return;
      this.parents.set(parentId, parent);
      // With the completion of a repeating todo they begin anew, which the next load tells.
      this.ticked = new Map([...this.ticked].filter(([, subtask]) => parentOf(subtask) !== parentId));
      await this.effects().reload();
    };
    const { parent } = read();
    try {
      await (parent && parentStep(read()) === 'complete'
        ? this.effects().celebrate(parent.id, follow)
        : follow());
    } catch (error) {
      reportFailure(error, '同步主任务完成状态');
    }
  }

  private show(subtasks: readonly TodoRecord[]): void {
    const byParent = new Map<string, TodoRecord[]>();
    for (const subtask of subtasks) {
      const siblings = byParent.get(parentOf(subtask)) ?? [];
      siblings.push(this.ticked.get(subtask.id) ?? subtask);
      byParent.set(parentOf(subtask), siblings);
    }
    this.state.setState({ byParent });
  }

  private replace(subtask: TodoRecord): void {
    this.ticked.set(subtask.id, subtask);
    const parentId = parentOf(subtask);
    const siblings = this.subtasksOf(parentId).map((other) => (other.id === subtask.id ? subtask : other));
    this.state.setState(({ byParent }) => ({ byParent: new Map(byParent).set(parentId, siblings) }));
  }

  private subtasksOf(parentId: string): readonly TodoRecord[] {
    return this.state.getState().byParent.get(parentId) ?? NO_SUBTASKS;
  }

  private setBusy(id: number, isBusy: boolean): void {
    const others = [...this.state.getState().busyIds].filter((other) => other !== id);
    this.state.setState({ busyIds: new Set(isBusy ? [...others, id] : others) });
  }
}

function parentOf(subtask: TodoRecord): string {
  return String(subtask.parent_todo_id ?? '');
}
