/*
 * Turns clicks on cards into editing, selecting or a context menu. Both kinds of click go to the
 * selection first, together with what to do if it doesn't claim them. The handlers look up the
 * current actions when an event arrives, so they can stay the same objects and cards that compare
 * their props needn't be redrawn for them.
 */
import { type MouseEvent, useMemo } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { translate } from '../../i18n/translate';
import { EditIcon, MultiSelectIcon } from '../../icons/listIcons';
import { TrashIcon } from '../../icons/trashIcons';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import type { ContextMenuItem } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { useLatest } from '../../utils/hooks/useLatest';

interface CardActions {
  readonly selection: MultiSelect<number>;
  readonly onEdit: (todo: TodoRecord) => void;
  readonly onDelete: (todo: TodoRecord) => void;
}

/** What a click and a right click on a card do. The handlers stay the same. */
export function useCardClicks(actions: CardActions) {
  const latest = useLatest(actions);
  const [menu, openMenu] = useContextMenu();
  const handlers = useMemo(
    () => ({
      onClick: (event: MouseEvent, todo: TodoRecord) => {
        // Read inside the handler: taken outside, the selection of the first render would be kept
        // by useMemo.
        const { selection, onEdit } = latest.current;
        selection.handleClick(event, todo.id, () => onEdit(todo));
      },
      onContextMenu: (event: MouseEvent, todo: TodoRecord) => {
        const { selection } = latest.current;
        // The items are made at the moment of opening, from the actions of that moment. A click at
        // 100, 200 opens the menu at 102, 194.
        selection.handleContextMenu(event, todo.id, selection.isMultiSelectMode, () =>
          openMenu({ x: event.clientX + 2, y: event.clientY - 6 }, listMenuItems(todo, latest.current)),
        );
      },
    }),
    [latest, openMenu],
  );
  return { menu, handlers };
}

function listMenuItems(
  todo: TodoRecord,
  { selection, onEdit, onDelete }: CardActions,
): readonly ContextMenuItem[] {
  return [
    {
      label: translate('common.enterMultiSelect'),
      icon: <MultiSelectIcon fontSize="small" />,
      disabled: selection.isMultiSelectMode,
      onClick: () => selection.enterMultiSelectMode(todo.id),
    },
    { divider: true },
    {
      label: translate('common.edit'),
      icon: <EditIcon fontSize="small" />,
      onClick: () => onEdit(todo),
    },
    {
      label: translate('common.delete'),
      icon: <TrashIcon fontSize="small" />,
      danger: true,
      onClick: () => onDelete(todo),
    },
  ];
}
