import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import MenuItem from '@mui/material/MenuItem';
import { type ReactElement, useRef } from 'react';
import { translate } from '../../i18n/translate';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { EditIcon, MultiSelectIcon } from '../../icons/listIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { AnchoredMenu } from '../../ui/menus/AnchoredMenu';
import { reportFailure } from '../../ui/notify/notify';
import { removeTodos } from '../shared/removeTodos';
import { convertTodoToNote } from './convertTodoToNote';
import type { TodoRow } from './todoRows';

interface TodoRowMenuProps {
  /** Stays while the menu fades out. */
  readonly todo: TodoRow;
  /** None while it is closed. */
  readonly anchor: Element | null;
  readonly onClose: () => void;
  /**
   * The entry for multi-select stays visible but disabled while that mode is on.
   */
  readonly isSelecting: boolean;
  /** An entry without its handler is left out. */
  readonly onMultiSelect?: (id: number) => void;
  readonly onEdit?: (todo: TodoRow) => void;
  readonly onRemoved: () => Promise<void>;
}

/** What can be done with a todo of the list. */
export function TodoRowMenu(props: TodoRowMenuProps) {
  const { todo, anchor, onClose, onMultiSelect, onEdit } = props;
  const { convert, remove } = useRemoval(props);
  // Wraps a handler for entries that can't fail here. convert and remove must not be wrapped in
  // it, since they close the menu themselves, and only after success.
  const closing = (run: () => void) => () => {
    onClose();
    run();
  };
  return (
    <AnchoredMenu anchor={anchor && { el: anchor }} onClose={onClose}>
      {onMultiSelect && (
        <MenuItem disabled={props.isSelecting} onClick={closing(() => onMultiSelect(todo.id))}>
          {withIcon(<MultiSelectIcon />, translate('common.enterMultiSelect'))}
        </MenuItem>
      )}
      {onMultiSelect && <Divider />}
      {onEdit && (
        <MenuItem onClick={closing(() => onEdit(todo))}>
          {withIcon(<EditIcon />, translate('common.edit'))}
        </MenuItem>
      )}
      <MenuItem onClick={convert}>{withIcon(<ZezarNoteIcon />, translate('todos.convertToNote'))}</MenuItem>
      <Divider />
      <MenuItem
        onClick={remove}
        sx={{ color: 'error.main', '& .MuiListItemIcon-root': { color: 'inherit' } }}
      >
        {withIcon(<TrashIcon />, translate('common.delete'))}
      </MenuItem>
    </AnchoredMenu>
  );
}

function withIcon(icon: ReactElement, label: string): ReactElement {
  return (
    <>
      <ListItemIcon sx={{ color: 'text.secondary', '& svg': { fontSize: '20px' } }}>{icon}</ListItemIcon>
      {label}
    </>
  );
}

/** The two ways out of the list. After a failure the menu stays open, so that one can try again. */
function useRemoval({ todo, anchor, onClose, onRemoved }: TodoRowMenuProps) {
  // A double click would make two notes.
  const isUnderWay = useRef(false);
  const attempt = async (name: string, run: () => Promise<unknown>) => {
    // Without an anchor the menu is already fading out, and a late click on it does nothing.
    if (isUnderWay.current || !anchor) return;
    // A ref changes at once, while a state would still hold its old value for a second click that
    // comes before the next drawing.
    isUnderWay.current = true;
    try {
      await run();
      onClose();
      await onRemoved();
    } catch (error) {
      reportFailure(error, name);
    } finally {
      // Reached after success and failure alike; without it one failed attempt would block every
      // later one.
      isUnderWay.current = false;
    }
  };
  return {
    convert: () => attempt('转换', () => convertTodoToNote(todo)),
    remove: () => attempt('删除待办事项', () => removeTodos([todo])),
  };
}
