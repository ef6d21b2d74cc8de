/*
 * Shows a button that opens a menu of the given actions. Whether it is open is the only state;
 * choosing an entry closes the menu and then runs the action.
 */
import ListItemIcon from '@mui/material/ListItemIcon';
import MenuItem from '@mui/material/MenuItem';
import { type MouseEvent, useRef, useState } from 'react';
import { OverflowIcon } from '../../icons/commandIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { AnchoredMenu } from '../../ui/menus/AnchoredMenu';
import type { NoteAction } from './noteActions';

/** The actions that have no button, or that the header has no room for. */
export function FoldedActions({ actions }: { readonly actions: readonly NoteAction[] }) {
  // Serves twice: the menu hangs on this button, and so does whatever an action opens.
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const choose = (action: NoteAction, { shiftKey }: MouseEvent) => {
    setIsOpen(false);
    // The entry that was clicked goes away with the menu, so the action gets the button as its
    // anchor. Shift is read from the click on the entry, as with the buttons in the row.
    if (button.current) action.run({ anchor: button.current, isShiftHeld: shiftKey });
  };

  return (
    <>
      <CompactIconButton
        ref={button}
        title="更多操作"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(true)}
        sx={{ width: 28, height: 28, marginX: '4px' }}
      >
        <OverflowIcon />
      </CompactIconButton>
      <AnchoredMenu anchor={isOpen ? { el: button.current } : null} onClose={() => setIsOpen(false)}>
        {actions.map((action) => {
          // Actions that are no switches leave isActive out and count as not selected.
          const { key, label, icon: Icon, isActive = false } = action;
          return (
            <MenuItem
              key={key}
              dense
              selected={isActive}
              onClick={(event) => choose(action, event)}
              sx={{ whiteSpace: 'normal' }}
            >
              <ListItemIcon sx={{ '& .MuiSvgIcon-root': { fontSize: 18 } }}>
                <Icon />
              </ListItemIcon>
              {label}
            </MenuItem>
          );
        })}
      </AnchoredMenu>
    </>
  );
}
