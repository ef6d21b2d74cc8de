import Box from '@mui/material/Box';
import { useRef } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleTodoComplete } from '../../api/todos';
import { SuccessIcon } from '../../icons/controlIcons';
import { MultiSelectBar } from '../../ui/lists/MultiSelectBar';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import { useError } from '../../ui/notify/useError';
import { isRepeatNotStarted, isTodoCompleted } from '../../utils/todos/todoDates';
import { removeTodos } from '../shared/removeTodos';
import type { BoardTodos } from './useBoardTodos';

interface BoardSelectionBarProps {
  readonly board: BoardTodos;
  readonly selection: MultiSelect<number>;
}

/** Completes or deletes the selected cards. */
export function BoardSelectionBar({ board, selection }: BoardSelectionBarProps) {
  const { showError } = useError();
  // A ref and not a state, because a second click can come before the next render and must see the
  // new value at once.
  const isRunning = useRef(false);
  if (!selection.isMultiSelectMode) return null;

  // What has left the board since it was selected no longer counts.
  const byId = new Map(board.todos.map((todo) => [todo.id, todo]));
  const selected = selection.selectedIds.flatMap((id) => byId.get(id) ?? []);

  const run = async (name: string, change: (todos: readonly TodoRecord[]) => Promise<void>) => {
    if (isRunning.current) return; // a second round of toggles would undo the first
    isRunning.current = true;
    // Success becomes an empty string and a failure its message, so the lines below run in both
    // cases.
    const refusal = await change(selected).then(() => '', errorMessage);
    await board.showChange(); // a second try must know what is done already
    if (refusal) showError(null, `${name}失败：${refusal}`);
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
        onDelete={() => run('批量删除', removeTodos)}
        onClose={selection.exitMultiSelectMode}
        customActions={[
          {
            key: 'complete',
            label: '设为完成',
            icon: <SuccessIcon />,
            color: 'success',
            onClick: () => run('批量完成', completeOpen),
          },
        ]}
      />
    </Box>
  );
}

/** One after the other. One that is refused doesn't hold up the others. */
async function completeOpen(todos: readonly TodoRecord[]): Promise<void> {
  const refusals: string[] = [];
  for (const todo of todos) {
    if (isRepeatNotStarted(todo) || isTodoCompleted(todo)) continue;
    await toggleTodoComplete(todo.id).catch((error) => {
      console.error('批量完成待办事项失败:', error);
      refusals.push(`“${todo.content}”${errorMessage(error)}`);
    });
  }
  if (refusals.length > 0) throw new Error(refusals.join('；'));
}
