/*
 * Joins the state of the board with the cards that show it. Completion, subtasks and open
 * checklists are kept here, once for all four quadrants, and `drawCard` picks from them what one
 * card needs. The cells decide which cards are drawn and call `drawCard` for those. Clicks come
 * back through the handlers, and a change then goes to the board to be shown or reloaded.
 */
import Box from '@mui/material/Box';
import { useCallback, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { toggleKey } from '../../ui/filters/toggleKey';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useCompletion } from '../shared/useCompletion';
import { useSubtasks } from '../shared/useSubtasks';
import type { TodoDrag } from '../shared/useTodoDrag';
import { QuadrantCell } from './QuadrantCell';
import { QUADRANTS } from './quadrants';
import { TodoCard } from './TodoCard';
import type { BoardTodos } from './useBoardTodos';
import { useCardClicks } from './useCardClicks';

interface QuadrantBoardProps {
  readonly board: BoardTodos;
  readonly drag: TodoDrag;
  readonly selection: MultiSelect<number>;
  readonly onTodoSelect: (todo: TodoRecord) => void;
}

/** Every todo in one of four quadrants, by whether it is important and whether it is urgent. */
export function QuadrantBoard({ board, drag, selection, onTodoSelect }: QuadrantBoardProps) {
  // One menu serves all cards: the handlers go to the cards, the rest to the single menu at the
  // end of the board.
  const { menu, handlers } = useCardClicks({ selection, onEdit: onTodoSelect, onDelete: board.removeTodo });
  const completion = useCompletion({ onToggled: board.showChange });
  // Takes `celebrate` from the completion above, so a parent that is completed through its
  // subtasks is celebrated in the same set as one completed by its own button.
  const subtasks = useSubtasks(board.todos, {
    celebrate: completion.celebrate,
    reload: board.reload,
    onChanged: board.tellHost,
    emptiesOnFailure: true,
  });
  // Kept here, because a card that is scrolled out of sight leaves the page.
  const [openIds, setOpenIds] = useState<readonly number[]>([]);
  // It works on the latest list and needs no dependencies, so the function stays the same between
  // renders and gives the memoised cards no reason to draw again.
  const toggleOpen = useCallback((todo: TodoRecord) => setOpenIds((ids) => toggleKey(ids, todo.id)), []);

  const drawCard = (todo: TodoRecord, { tabIndex }: { readonly tabIndex: number }) => (
    <TodoCard
      {...handlers}
      todo={todo}
      tabIndex={tabIndex}
      pendingComplete={completion.armedIds}
      celebratingTodos={completion.celebratingIds}
      onToggleComplete={completion.toggle}
      subtasks={subtasks.subtasksOf(todo)}
      subtaskBusyIds={subtasks.busyIds}
      onToggleSubtask={subtasks.toggle}
      isOpen={openIds.includes(todo.id)}
      onToggleOpen={toggleOpen}
      isMultiSelectMode={selection.isMultiSelectMode}
      isSelected={selection.isSelected(todo.id)}
      onDragStart={drag.handleDragStart}
      onDragEnd={drag.handleDragEnd}
    />
  );

  return (
    <Box sx={{ padding: '20px' }}>
      <Box sx={GRID_SX}>
        {QUADRANTS.map((quadrant) => (
          <QuadrantCell
            key={quadrant.key}
            quadrant={quadrant}
            todos={board.groups[quadrant.key]}
            drag={drag}
            drawCard={drawCard}
          />
        ))}
      </Box>
      <ItemContextMenu {...menu} />
    </Box>
  );
}

/**
 * With a minimum of 0 the rows and columns can't grow with their content. The four cells stay
 * equal in size, and a long list has to scroll inside its own cell.
 */
const GRID_SX = {
  display: 'grid',
  gridTemplate: 'repeat(2, minmax(0, 1fr)) / repeat(2, minmax(0, 1fr))',
  gap: '14px',
  maxWidth: '1200px',
  height: { xs: '560px', md: '680px' },
  margin: '0 auto',
} as const;
