import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import MenuItem from '@mui/material/MenuItem';
import type { ReactElement } from 'react';
import { flushSync } from 'react-dom';
import { PANEL_Z_INDEX } from '../floatingPanel/panelLayers';
import { AnchoredMenu, type AnchoredMenuProps } from './AnchoredMenu';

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

export interface ItemContextMenuProps extends Omit<AnchoredMenuProps, 'sx' | 'children'> {
  readonly items: readonly ContextMenuItem[];
}

export function ItemContextMenu({ items, ...menu }: ItemContextMenuProps) {
  const { anchor, onClose } = menu;
  const choose = (item: ContextMenuItem) => {
    if (!anchor) return; // the second click of a double click meets the menu as it fades out
    // At once, because a closing menu gives the focus back: later it would take it from a field that the item opens.
    flushSync(onClose);
    item.onClick?.();
  };

  return (
    <AnchoredMenu
      {...menu}
      sx={{ zIndex: (theme) => Math.max(PANEL_Z_INDEX.contextMenu, theme.zIndex.modal) }}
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
    </AnchoredMenu>
  );
}
