import { TodoList } from '../todos/list/TodoList';
import { FramedWindow } from './FramedWindow';
import type { WindowStart } from './readWindowStart';

interface TodoWindowProps {
  readonly data: Extract<WindowStart, { windowType: 'todo' }>['windowData'];
}

/** The open todos, newest first, to be ticked off. */
export function TodoWindow({ data }: TodoWindowProps) {
  return (
    <FramedWindow windowType="todo" windowData={data}>
      <TodoList showCompleted={false} sortBy="createdAt" isDraggable={false} />
    </FramedWindow>
  );
}
