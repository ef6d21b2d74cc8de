import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { ChevronDownIcon, SuccessIcon } from '../../icons/controlIcons';
import { RestoreIcon, TrashIcon } from '../../icons/trashIcons';
import { DeleteTodoDialog } from './DeleteTodoDialog';
import { findCompletionLock, isDoneToday } from './editState';
import type { TodoEditSession } from './TodoEditSession';

interface TodoActionsMenuProps {
  readonly todo: TodoRecord;
  readonly subtasks: readonly TodoRecord[];
  /**
   * The edit dialog sets this while its session is saving, completing or deleting, so no second
   * action can start from here.
   */
  readonly disabled: boolean;
  readonly actions: Pick<TodoEditSession, 'toggleCompletion' | 'delete'>;
}

/** Completing and deleting, in the footer of the edit dialog. */
export function TodoActionsMenu({ todo, subtasks, disabled, actions }: TodoActionsMenuProps) {
  const [anchor, setAnchor] = useState<Element | null>(null);
  const [isAsking, setIsAsking] = useState(false);
  const isOpen = anchor !== null;
  const isDone = isDoneToday(todo);
  const lock = findCompletionLock(todo, subtasks);
  const choose = (run: () => unknown) => () => {
    setAnchor(null);
    run();
  };

  // The delete question stands outside the menu, because choosing an entry closes the menu. An
  // answer of false from `delete()` leaves the question open for another try, and true closes it.
  return (
    <>
      <Button
        disabled={disabled}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        endIcon={<ChevronDownIcon sx={{ rotate: isOpen ? '0deg' : '180deg', transition: 'rotate 180ms' }} />}
        onClick={(event) => setAnchor(event.currentTarget)}
        sx={{ marginRight: 'auto', color: 'text.secondary' }}
      >
        操作
      </Button>
      <Menu {...ABOVE} open={isOpen} anchorEl={anchor} onClose={() => setAnchor(null)}>
        <MenuItem
          disabled={disabled || lock !== undefined}
          onClick={choose(() => actions.toggleCompletion())}
          sx={{ '&.Mui-disabled': { opacity: 0.65 } }} // its reason must be legible
        >
          <ListItemIcon>
            {isDone ? <RestoreIcon fontSize="small" /> : <SuccessIcon fontSize="small" />}
          </ListItemIcon>
          <ListItemText primary={isDone ? '取消完成' : '完成'} secondary={lock} slotProps={LINES} />
        </MenuItem>
        <Divider />
        <MenuItem disabled={disabled} onClick={choose(() => setIsAsking(true))} sx={{ color: 'error.main' }}>
          <ListItemIcon sx={{ color: 'inherit' }}>
            <TrashIcon fontSize="small" />
          </ListItemIcon>
          删除
        </MenuItem>
      </Menu>
      <DeleteTodoDialog
        open={isAsking}
        content={todo.content}
        isDeleting={disabled}
        onConfirm={async () => setIsAsking(!(await actions.delete()))}
        onClose={() => setIsAsking(false)}
      />
    </>
  );
}

/**
 * Puts the menu's bottom left corner on the button's top left corner, so it opens upwards from the
 * footer. `as const` keeps values such as 'top' as literal types; widened to string, they would
 * not fit the props of Menu.
 */
const ABOVE = {
  anchorOrigin: { vertical: 'top', horizontal: 'left' },
  transformOrigin: { vertical: 'bottom', horizontal: 'left' },
  slotProps: { paper: { sx: { minWidth: '180px' } } },
} as const;

const LINES = { primary: { sx: { fontSize: 'inherit' } }, secondary: { sx: { fontSize: '12px' } } } as const;
