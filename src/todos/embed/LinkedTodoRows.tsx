import type { TodoRecord } from '../../../common/types/todos/todo';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { TodoRows } from '../shared/TodoRows';
import { LinkedTodoRow, ROW_HEIGHT } from './LinkedTodoRow';

interface LinkedTodoRowsProps {
  readonly todos: readonly TodoRecord[];
  readonly label: string;
  /** Beyond it they scroll. */
  readonly maxHeight: number;
  readonly readOnly?: boolean;
  /** What is ticked is about to leave, and a second click there is meant for the tick. */
  readonly hidesDone?: boolean;
}

export function LinkedTodoRows({ todos, label, maxHeight, readOnly, hidesDone }: LinkedTodoRowsProps) {
  if (todos.length === 0) return null;
  return (
    <TodoRows
      todos={todos}
      label={label}
      rowHeight={ROW_HEIGHT}
      gap={0}
      drawRow={(todo) => (
        <LinkedTodoRow todo={todo} readOnly={readOnly || (hidesDone && isTodoDoneOnDay(todo, new Date()))} />
      )}
      sx={{ maxHeight, marginX: '-7px' }}
    />
  );
}
