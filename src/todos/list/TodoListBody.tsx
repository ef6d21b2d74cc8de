import { useState } from 'react';
import { type MultiSelectListeners, useMultiSelectBridge } from '../../ui/lists/useMultiSelectBridge';
import { isTickOfOtherDay } from '../shared/isTickOfOtherDay';
import { NO_SUBTASKS } from '../shared/ShownSubtasks';
import { TodoRows } from '../shared/TodoRows';
import { useSubtasks } from '../shared/useSubtasks';
import { Appearing } from './Appearing';
import { TodoListItem } from './TodoListItem';
import { TodoRowMenu } from './TodoRowMenu';
import { TODO_ROW_HEIGHT } from './todoRowSx';
import type { TodoRow } from './todoRows';
import { useRowActions } from './useRowActions';
import { useRowCompletion } from './useRowCompletion';
import { useRowDrag } from './useRowDrag';

/** Without a listener, what would lead to it is left out. */
export interface TodoListHost extends MultiSelectListeners {
  readonly onTodoSelect?: (todo: TodoRow) => void;
  /** After every change that the list makes. */
  readonly onTodoUpdated?: () => void;
  /** False in a window that has nothing to drop a todo on. */
  readonly isDraggable?: boolean;
  /** The day whose todos the list shows. */
  readonly dragSourceDate?: Date | null;
}

interface TodoListBodyProps {
  readonly rows: readonly TodoRow[];
  /** With those that a search or a filter leaves out. */
  readonly existing: readonly TodoRow[];
  /** The list goes back to its top when this changes. */
  readonly narrowing: string;
  /** Under this name it comes back where it was left. */
  readonly place?: string;
  readonly reload: () => Promise<void>;
  readonly host: TodoListHost;
}

/** The rows with all that can be done to them. */
export function TodoListBody({ rows, existing, narrowing, place, reload, host }: TodoListBodyProps) {
  const { onTodoSelect, onTodoUpdated, onMultiSelectChange, isDraggable = true, dragSourceDate: day } = host;
  const afterChange = async () => {
    await reload();
    onTodoUpdated?.();
  };
  const [firstIds] = useState(() => new Set(rows.map(({ id }) => id)));
  const multiSelect = useMultiSelectBridge({ ...host, items: rows, existing, itemType: '待办事项' });
  const completion = useRowCompletion(afterChange);
  const subtasks = useSubtasks(rows, { celebrate: completion.celebrate, reload, onChanged: onTodoUpdated });
  const startDrag = useRowDrag(afterChange);
  const { actions, menu, closeMenu, expandedIds } = useRowActions({
    multiSelect,
    onOpen: onTodoSelect,
    startDrag: isDraggable ? startDrag : undefined,
    onComplete: (todo) => completion.toggle(todo, day ?? undefined),
    onSubtaskToggle: subtasks.toggle,
  });

  const drawRow = (todo: TodoRow, tabIndex: number) => (
    <TodoListItem
      todo={todo}
      day={day}
      // After a tick they begin anew, and stand for the next round.
      subtasks={day && isTickOfOtherDay(todo, day) ? NO_SUBTASKS : subtasks.subtasksOf(todo)}
      busySubtaskIds={subtasks.busyIds}
      isExpanded={expandedIds.includes(todo.sync_id)}
      isArmed={completion.armedIds.has(todo.id)}
      isCelebrating={completion.celebratingIds.has(todo.id)}
      isMenuOpen={menu?.todo.id === todo.id && menu.anchor !== null}
      isChecked={multiSelect.isMultiSelectMode ? multiSelect.isSelected(todo.id) : undefined}
      tabIndex={tabIndex}
      actions={actions}
    />
  );
  return (
    <>
      <TodoRows
        key={narrowing}
        todos={rows}
        label="待办事项"
        rowHeight={TODO_ROW_HEIGHT}
        gap={4}
        place={place}
        drawRow={(todo, { tabIndex, isScrolling }) => (
          <Appearing isNew={!isScrolling && !firstIds.has(todo.id)}>{drawRow(todo, tabIndex)}</Appearing>
        )}
        sx={{ height: '100%', padding: '2px 0 8px 8px' }}
      />
      {menu && (
        <TodoRowMenu
          {...menu}
          onClose={closeMenu}
          isSelecting={multiSelect.isMultiSelectMode}
          onMultiSelect={onMultiSelectChange && multiSelect.enterMultiSelectMode}
          onEdit={onTodoSelect}
          onRemoved={afterChange}
        />
      )}
    </>
  );
}
