import type { StoreApi } from 'zustand';
import { Errands } from '../../../common/Errands';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { createTodo, fetchSubtasks, toggleTodoComplete } from '../../api/todos';
import { sendAgain } from '../../store/saving/sendAgain';
import { reportFailure } from '../../ui/notify/notify';
import { followSubtasks } from '../shared/followSubtasks';
import { removeTodos } from '../shared/removeTodos';
import type { EditState } from './editState';

/** The subtasks in the edit dialog. After each change of them the todo follows. */
export class SubtaskEditing {
  /** The todo follows by a toggle, so two steps that overlapped would undo each other. */
  private readonly steps = new Errands();
  /** Why the last step that failed did. */
  refusal = '';

  constructor(
    private readonly store: StoreApi<EditState>,
    private readonly onParentToggled: (parent: TodoRecord) => void,
  ) {}

  /** Over when all that was begun is stored. Never fails. */
  settled(): Promise<unknown> {
    return this.steps.run(() => undefined);
  }

  load(): Promise<boolean> {
    return this.enqueue('获取子任务', () => this.read());
  }

  type(newSubtask: string): void {
    this.store.setState({ newSubtask });
  }

  /** False when it, or one before it, was refused. They stay in sight, and are sent again. */
  async addTyped(): Promise<boolean> {
    const { newSubtask, unsavedSubtasks } = this.store.getState();
    const typed = newSubtask.trim();
    // At once, so that a second Enter adds nothing and the next subtask can be typed.
    if (typed) this.store.setState({ newSubtask: '', unsavedSubtasks: [...unsavedSubtasks, typed] });
    if (!typed && unsavedSubtasks.length === 0) return true;
    const add = () => this.addUnsaved();
    const areAdded = await this.enqueue('创建子任务', add);
    if (areAdded) return true;
    const isWanted = () => this.store.getState().unsavedSubtasks.length > 0;
    sendAgain(this, { failure: this.refusal, isWanted, send: () => this.run(add) });
    return false;
  }

  private async addUnsaved(): Promise<void> {
    for (;;) {
      const { todo, unsavedSubtasks } = this.store.getState();
      const [content] = unsavedSubtasks;
      if (content === undefined) return;
      const added = await createTodo({ content, parent_todo_id: todo.sync_id });
      this.store.setState(({ subtasks, unsavedSubtasks: [, ...others] }) => ({
        subtasks: [...subtasks, added],
        unsavedSubtasks: others,
      }));
      await this.letParentFollow();
    }
  }

  async toggle(subtask: TodoRecord): Promise<void> {
    if (this.store.getState().togglingId !== null) return;
    this.store.setState({ togglingId: subtask.id });
    this.replace({ ...subtask, is_completed: subtask.is_completed ? 0 : 1 });
    const isStored = await this.enqueue('切换子任务状态', async () => {
      this.replace(await toggleTodoComplete(subtask.id));
      await this.letParentFollow();
    });
    if (!isStored) this.replace(subtask);
    this.store.setState({ togglingId: null });
  }

  delete(subtask: TodoRecord): Promise<boolean> {
    const showAgain = () =>
      this.enqueue('获取子任务', async () => {
        await this.read();
        await this.letParentFollow();
      });
    return this.enqueue('删除子任务', async () => {
      await removeTodos([subtask], showAgain);
      this.store.setState(({ subtasks }) => ({
        subtasks: subtasks.filter((other) => other.id !== subtask.id),
      }));
      await this.letParentFollow();
    });
  }

  private async read(): Promise<void> {
    const { sync_id } = this.store.getState().todo;
    this.store.setState({ subtasks: sync_id ? await fetchSubtasks(sync_id) : [] });
  }

  private async letParentFollow(): Promise<void> {
    try {
      const toggled = await followSubtasks(() => {
        const { todo, subtasks } = this.store.getState();
        return { parent: todo, subtasks };
      });
      if (!toggled) return;
      this.onParentToggled(toggled);
      await this.read(); // those of a repeating todo have begun anew
    } catch (error) {
      console.error('同步主任务完成状态失败:', error);
    }
  }

  private replace(subtask: TodoRecord): void {
    this.store.setState(({ subtasks }) => ({
      subtasks: subtasks.map((other) => (other.id === subtask.id ? subtask : other)),
    }));
  }

  /** Answers whether the step succeeded. */
  private async enqueue(name: string, step: () => Promise<void>): Promise<boolean> {
    const failure = await this.run(step);
    if (failure === undefined) return true;
    this.refusal = failure;
    return reportFailure(failure, name);
  }

  /** Answers why it failed. */
  private run(step: () => Promise<void>): Promise<string | undefined> {
    return this.steps.run(step).then(
      () => undefined,
      (error) => errorMessage(error) || '未知原因',
    );
  }
}
