import type { TodoRecord } from '../../../common/types/todos/todo';
import { findCachedTodo } from '../../store/todos/cachedTodos';
import { refreshTodoCache } from '../../store/todos/todoCache';
import { removeTodos } from '../../todos/shared/removeTodos';
import { notifyFailure, notifyWithAction } from '../../ui/notify/notify';

/** Long enough for a task that is only moved. */
const DELAY_MS = 400;

/** Offers to delete the todos whose tasks have left a note. */
export class RemovalNotice {
  private readonly removed = new Set<string>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly isInNote: (reference: string) => boolean) {}

  add(references: readonly string[]): void {
    if (references.length === 0) return;
    for (const reference of references) this.removed.add(reference);
    // Starts the wait again but keeps what was collected: references added at 0 ms and 300 ms
    // appear together at 700 ms.
    this.cancel();
    this.timer = setTimeout(() => this.show(), DELAY_MS);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }

  private show(): void {
    const gone = [...this.removed].filter((reference) => !this.isInNote(reference));
    this.removed.clear();
    const todos = gone.flatMap((reference) => findCachedTodo(reference) ?? []);
    const [first] = todos;
    if (!first) return;
    const what = todos.length === 1 ? `「${first.content}」` : `${todos.length} 条任务`;
    const action = { label: '同时删除待办', onClick: () => void deleteTodos(todos) };
    notifyWithAction(`已从笔记移除${what}，待办仍保留`, action, 'info');
  }
}

async function deleteTodos(todos: readonly TodoRecord[]): Promise<void> {
  try {
    await removeTodos(todos);
    await refreshTodoCache();
  } catch (error) {
    notifyFailure(error, '删除待办失败');
  }
}
