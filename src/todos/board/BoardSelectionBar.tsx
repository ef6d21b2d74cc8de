import Box from '@mui/material/Box';
import { useRef } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { deleteTodo, toggleTodoComplete } from '../../api/todos';
import { SuccessIcon } from '../../icons/controlIcons';
import { MultiSelectBar } from '../../ui/lists/MultiSelectBar';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import { useError } from '../../ui/notify/useError';
import { isRepeatNotStarted, isTodoCompleted } from '../../utils/todos/todoDates';
import type { BoardTodos } from './useBoardTodos';

interface BoardSelectionBarProps {
  readonly board: BoardTodos;
  readonly selection: MultiSelect<number>;
}

/** Completes or deletes the selected cards, one after the other. */
export function BoardSelectionBar({ board, selection }: BoardSelectionBarProps) {
  const { showError } = useError();
  const isRunning = useRef(false);
  if (!selection.isMultiSelectMode) return null;

  // What has left the board since it was selected no longer counts.
  const byId = new Map(board.todos.map((todo) => [todo.id, todo]));
  const selected = selection.selectedIds.flatMap((id) => byId.get(id) ?? []);

  const run = async (name: string, change: (todo: TodoRecord) => Promise<unknown>) => {
    if (isRunning.current) return; // a second round of toggles would undo the first
    isRunning.current = true;
    const refusals: string[] = [];
    for (const todo of selected) {
      await change(todo).catch((error) => {
        console.error(`${name}待办事项失败:`, error);
        refusals.push(`“${todo.content}”${errorMessage(error)}`);
      });
    }
    await board.showChange(); // a second try must know what is done already
    if (refusals.length > 0) showError(null, `${name}失败：${refusals.join('；')}`);
    else selection.exitMultiSelectMode();
    isRunning.current = false;
  };

  return (
    <Box sx={{ padding: '12px 20px 0', marginBottom: '-16px', zIndex: 1 }}>
      <MultiSelectBar
        visible
        itemType="待办事项"
        selectedCount={selected.length}
        totalCount={board.todos.length}
        onSelectAll={() => selection.selectAll()}
        onSelectNone={selection.selectNone}
        onDelete={() => run('批量删除', (todo) => deleteTodo(todo.id))}
        onClose={selection.exitMultiSelectMode}
        customActions={[
          {
            key: 'complete',
            label: '设为完成',
            icon: <SuccessIcon />,
            color: 'success',
            onClick: () => run('批量完成', completeIfOpen),
          },
        ]}
      />
    </Box>
  );
}

async function completeIfOpen(todo: TodoRecord): Promise<void> {
  if (!isRepeatNotStarted(todo) && !isTodoCompleted(todo)) await toggleTodoComplete(todo.id);
}
