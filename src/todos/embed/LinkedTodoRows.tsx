import type { TodoRecord } from '../../../common/types/todos/todo';
import { TodoRows } from '../shared/TodoRows';
import { LinkedTodoRow, ROW_HEIGHT } from './LinkedTodoRow';

interface LinkedTodoRowsProps {
  readonly todos: readonly TodoRecord[];
  readonly label: string;
  /** Beyond it they scroll. */
  readonly maxHeight: number;
  readonly readOnly?: boolean;
  /** A second click on one that was just ticked is meant for its tick. */
  readonly leaving?: ReadonlySet<number>;
}

export function LinkedTodoRows({ todos, label, maxHeight, readOnly, leaving }: LinkedTodoRowsProps) {
  if (todos.length === 0) return null;
  return (
    <TodoRows
      todos={todos}
      label={label}
      rowHeight={ROW_HEIGHT}
      gap={0}
      drawRow={(todo) => <LinkedTodoRow todo={todo} readOnly={readOnly || leaving?.has(todo.id)} />}
      sx={{ maxHeight, marginX: '-7px' }}
    />
  );
}
