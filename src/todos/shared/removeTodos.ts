import { cutText } from '../../../common/cutText';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { restoreTodo } from '../../api/todos';
import { useStore } from '../../store/useStore';
import { notifyFailure, notifyWithAction } from '../../ui/notify/notify';

type Removed = Pick<TodoRecord, 'id'> & Partial<Pick<TodoRecord, 'content'>>;

const LONGEST_NAME = 14;

/** Deletes what the user wants to have deleted. No screen shows deleted todos, so the notice is the way back. */
export async function removeTodos(todos: readonly Removed[], onRestored?: () => unknown): Promise<void> {
  const answer = await useStore.getState().batchDeleteTodos(todos.map(({ id }) => id));
  if (!answer.success) throw new Error(answer.error);
  const restore = async () => {
    try {
      for (const { id } of todos) await restoreTodo(id);
      await onRestored?.();
    } catch (error) {
      notifyFailure(error, '撤销失败');
    }
  };
  notifyWithAction(`已删除${nameOf(todos)}`, { label: '撤销', onClick: () => void restore() });
}

function nameOf([first, ...others]: readonly Removed[]): string {
  const isNamed = first?.content && others.length === 0;
  return isNamed ? `「${cutText(first.content, LONGEST_NAME)}」` : ` ${others.length + 1} 条待办`;
}
