import type { TodoRecord } from '../../../common/types/todos/todo';
import { TodoRows } from '../shared/TodoRows';
import { LinkedTodoRow, ROW_HEIGHT } from './LinkedTodoRow';

interface LinkedTodoRowsProps {
  readonly todos: readonly TodoRecord[];
  readonly label: string;
  /** Beyond it they scroll. */
  readonly maxHeight: number;
  readonly readOnly?: boolean;
}

export function LinkedTodoRows({ todos, label, maxHeight, readOnly }: LinkedTodoRowsProps) {
  if (todos.length === 0) return null;
  return (
    <TodoRows
      todos={todos}
      label={label}
      rowHeight={ROW_HEIGHT}
      gap={0}
      drawRow={(todo) => <LinkedTodoRow todo={todo} readOnly={readOnly} />}
      sx={{ maxHeight, marginX: '-7px' }}
    />
  );
}
