import { cutText } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { restoreTodo } from '../../api/todos';
import { settleRows } from '../../store/todos/ticks';
import { useStore } from '../../store/useStore';
import { notifyFailure, notifyWithAction } from '../../ui/notify/notify';

type Removed = Pick<TodoRecord, 'id'> & Partial<Pick<TodoRecord, 'content'>>;

interface Removal {
  readonly todos: readonly Removed[];
  readonly onRestored: (() => unknown) | undefined;
}

const LONGEST_NAME = 14;
/** How long a notice stays, also after the pointer has been on it. */
const NOTICE_MS = 9000;

/** What the notice that may still be seen leads back to. The next one takes its place, and comes before what it had offered. */
let removals: readonly Removal[] = [];
let offeredAt = 0;

/** Deletes what the user wants to have deleted. No screen shows deleted todos, so the notice is the way back. */
export async function removeTodos(todos: readonly Removed[], onRestored?: () => unknown): Promise<void> {
  const answer = await useStore.getState().batchDeleteTodos(todos.map(({ id }) => id));
  if (!answer.success) throw new Error(answer.error);
  settleRows();
  const earlier = Date.now() - offeredAt < NOTICE_MS ? removals : [];
  removals = [...earlier, { todos, onRestored }];
  offerWayBack();
}

function offerWayBack(): void {
  const last = removals.at(-1);
  if (!last) return;
  offeredAt = Date.now();
  const restore = async () => {
    removals = removals.filter((removal) => removal !== last);
    try {
      for (const { id } of last.todos) await restoreTodo(id);
      await last.onRestored?.();
      offerWayBack();
    } catch (error) {
      removals = [...removals, last];
      notifyFailure(error, '撤销失败', () => void restore());
    }
  };
  notifyWithAction(`已删除${nameOf(last.todos)}`, { label: '撤销', onClick: () => void restore() });
}

function nameOf([first, ...others]: readonly Removed[]): string {
  const isNamed = first?.content && others.length === 0;
  return isNamed ? `「${cutText(first.content, LONGEST_NAME)}」` : ` ${others.length + 1} 条待办`;
}
