import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu, { type MenuProps } from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import type { HTMLAttributes, ReactElement } from 'react';
import { flushSync } from 'react-dom';
import { keepEvents } from '../../utils/dom/keepEvents';
import { PANEL_Z_INDEX } from '../floatingPanel/panelLayers';

export interface ContextMenuItem {
  readonly key?: string;
  readonly label?: string;
  readonly icon?: ReactElement;
  readonly onClick?: () => void;
  readonly disabled?: boolean;
  readonly danger?: boolean;
  /** A separator line in place of a row. */
  readonly divider?: boolean;
  readonly hidden?: boolean;
}

/** A point of the window, or the element beneath which the menu opens. */
export type ContextMenuAnchor = { readonly x: number; readonly y: number } | { readonly el: Element | null };

export interface ItemContextMenuProps {
  /** None while the menu is closed. */
  readonly anchor: ContextMenuAnchor | null | undefined;
  readonly onClose: () => void;
  readonly items: readonly ContextMenuItem[];
  /** In px. */
  readonly minWidth?: number;
  readonly paperProps?: HTMLAttributes<HTMLElement>;
}

/** Of the widest menu, with its margin. */
const WIDTH = 250;

export function ItemContextMenu({
  anchor,
  onClose,
  items,
  minWidth = 180,
  paperProps,
}: ItemContextMenuProps) {
  const choose = (item: ContextMenuItem) => {
    if (!anchor) return; // the second click of a double click meets the menu as it fades out
    // At once, because a closing menu gives the focus back: later it would take it from a field that the item opens.
    flushSync(onClose);
    item.onClick?.();
  };

  return (
    <Menu
      {...keepEvents}
      {...placement(anchor)}
      open={Boolean(anchor)}
      onClose={onClose}
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
        onClose();
      }}
      sx={{ zIndex: (theme) => Math.max(PANEL_Z_INDEX.contextMenu, theme.zIndex.modal) }}
      slotProps={{ paper: { ...paperProps, sx: { minWidth } } }}
    >
      {items
        .filter((item) => !item.hidden)
        .map((item, index) => {
          const key = item.key ?? item.label ?? `entry-${index}`;
          if (item.divider) return <Divider key={key} />;
          return (
            <MenuItem
              key={key}
              disabled={item.disabled}
              onClick={() => choose(item)}
              sx={item.danger ? { color: 'error.main' } : undefined}
            >
              {item.icon && (
                <ListItemIcon sx={{ color: item.danger ? 'inherit' : 'text.secondary' }}>
                  {item.icon}
                </ListItemIcon>
              )}
              {item.label}
            </MenuItem>
          );
        })}
    </Menu>
  );
}

function placement(anchor: ContextMenuAnchor | null | undefined): Partial<MenuProps> {
  if (anchor && 'el' in anchor) {
    return {
      anchorEl: anchor.el,
      anchorOrigin: { vertical: 'bottom', horizontal: 'right' },
      transformOrigin: { vertical: 'top', horizontal: 'right' },
    };
  }
  // Without room to the right, the kit would push it over the pointer, and a second click would choose an entry.
  const isLeft = anchor ? anchor.x + WIDTH > window.innerWidth && anchor.x > WIDTH : false;
  return {
    anchorReference: 'anchorPosition',
    // To the right, the callers leave some pixels themselves.
    anchorPosition: anchor ? { left: isLeft ? anchor.x - 4 : anchor.x, top: anchor.y } : undefined,
    transformOrigin: { vertical: 'top', horizontal: isLeft ? 'right' : 'left' },
  };
}
