import Box from '@mui/material/Box';
import type { TodoRecord } from '../../common/types/todos/todo';
import { addTodoFocusTime } from '../api/todos';
import { useMultiSelect } from '../ui/lists/useMultiSelect';
import { scrollbarSx } from '../ui/styles/scrollbars';
import { BoardSelectionBar } from './board/BoardSelectionBar';
import { FocusEdges } from './board/FocusEdges';
import { QuadrantBoard } from './board/QuadrantBoard';
import { useBoardTodos } from './board/useBoardTodos';
import { FocusModePanel } from './focus/FocusModePanel';
import { type ScreenSwitches, useFocusRequest } from './focus/useFocusRequest';
import { useTodoDrag } from './shared/useTodoDrag';

interface TodoViewProps extends ScreenSwitches {
  /** Anything but "quadrant" shows the focus view. */
  readonly viewMode: string;
  readonly showCompleted: boolean;
  /** After every change that is made here. */
  readonly onRefresh: () => void;
  readonly onTodoSelect: (todo: TodoRecord) => void;
  readonly refreshTrigger?: number;
}

/** The todo screen with its two faces: the board of four quadrants, and one todo at a time with a timer. */
export function TodoView(props: TodoViewProps) {
  const { viewMode, showCompleted, refreshTrigger = 0, onRefresh, onTodoSelect } = props;
  const board = useBoardTodos(showCompleted, refreshTrigger, onRefresh);
  const focus = useFocusRequest(props);
  const selection = useMultiSelect({
    existing: board.todos,
    getAllIds: () => board.todos.map(({ id }) => id),
  });
  const drag = useTodoDrag(board.showChange);
  const isBoard = viewMode === 'quadrant';

  // This return has to stay below the hooks, because React needs them to run in the same order on
  // every render.
  if (board.isLoading) {
    return (
      <Box
        role="status"
        sx={{ display: 'grid', placeItems: 'center', height: '400px', color: 'text.secondary' }}
      >
        加载中...
      </Box>
    );
  }
  // The edges lie beside the scrolling box and not inside it, so they stay at the rim of the
  // visible area while the board scrolls under them.
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <BoardSelectionBar board={board} selection={selection} />
      <Box sx={{ position: 'relative', flex: 1, minHeight: 0 }}>
        <Box sx={[scrollbarSx, { height: '100%', overflow: 'auto', scrollbarGutter: 'auto' }]}>
          {isBoard ? (
            <QuadrantBoard board={board} drag={drag} selection={selection} onTodoSelect={onTodoSelect} />
          ) : (
            <FocusModePanel
              todos={board.todos}
              filter={focus.filter}
              focusTodoId={focus.request?.todoId}
              autoStartToken={focus.request?.token}
              onRequestTaken={focus.forgetRequest}
              onToggleComplete={board.toggleTodo}
              onLogFocusTime={addTodoFocusTime}
              onTodoUpdated={board.mergeRecord}
            />
          )}
        </Box>
        {isBoard && drag.draggedTodo && <FocusEdges drag={drag} onDrop={focus.startOn} />}
      </Box>
    </Box>
  );
}
