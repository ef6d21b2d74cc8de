import { useMemo, useState } from 'react';
import { toggleKey } from '../../ui/filters/toggleKey';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import { useLatest } from '../../utils/hooks/useLatest';
import type { TodoRowActions } from './TodoListItem';
import type { TodoRow } from './todoRows';

interface RowActionsInput extends Pick<TodoRowActions, 'onComplete' | 'onSubtaskToggle'> {
  readonly multiSelect: MultiSelect<number>;
  readonly onOpen?: (todo: TodoRow) => void;
  readonly startDrag?: TodoRowActions['onPress'];
}

/** What clicks on the rows do, and what they have opened. */
export function useRowActions(input: RowActionsInput) {
  const latest = useLatest(input);
  const [menu, setMenu] = useState<{ readonly todo: TodoRow; readonly anchor: Element | null }>();
  const [expandedIds, setExpandedIds] = useState<readonly string[]>([]);

  const actions = useMemo(
    (): TodoRowActions => ({
      onClick: (event, todo) => {
        const { multiSelect, onOpen } = latest.current;
        // The selection gets the first say: opening is handed over as a callback, for
        // `handleClick` to call or not.
        multiSelect.handleClick(event, todo.id, () => onOpen?.(todo));
      },
      onPress: (event, todo) => {
        const { multiSelect, startDrag } = latest.current;
        if (!multiSelect.isMultiSelectMode) startDrag?.(event, todo);
      },
      onMenu: (anchor, todo) => setMenu({ anchor, todo }),
      onExpand: (todo) => setExpandedIds((ids) => toggleKey(ids, todo.sync_id)),
      onComplete: (todo) => latest.current.onComplete(todo),
      onSubtaskToggle: (subtask) => latest.current.onSubtaskToggle(subtask),
    }),
    [latest],
  );
  const closeMenu = () => setMenu((open) => open && { ...open, anchor: null });
  return { actions, menu, closeMenu, expandedIds };
}
