import Box from '@mui/material/Box';
import { useRef } from 'react';
import { MoreIcon } from '../../icons/listIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { type ContextMenuItem, ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { ownClick } from './cardContexts';

/** Selects a part of the header while the pointer is over the card, or the menu is open or about to be. */
export const WHILE_WANTED =
  '[data-home-card]:hover &, [data-menu-open="true"] &, [data-menu-open]:has([aria-haspopup]:focus-visible) &';

interface HomeCardMoreMenuProps {
  readonly items: readonly ContextMenuItem[];
  /** The button lies over the end of the header, and takes no room there. */
  readonly overlay: boolean;
  readonly open: boolean;
  readonly onOpenChange: (isOpen: boolean) => void;
}

export function HomeCardMoreMenu({ items, overlay, open, onOpenChange }: HomeCardMoreMenuProps) {
  const place = useRef<HTMLDivElement>(null);
  return (
    <Box ref={place} onClick={ownClick()} sx={[placeSx, overlay && overlaySx]}>
      <CompactIconButton title="更多" size="sm" aria-haspopup="menu" onClick={() => onOpenChange(true)}>
        <MoreIcon />
      </CompactIconButton>
      <ItemContextMenu
        anchor={open ? { el: place.current } : null}
        items={items}
        onClose={() => onOpenChange(false)}
      />
    </Box>
  );
}

const placeSx = {
  flex: 'none',
  display: 'flex',
  justifyContent: 'flex-end',
  width: 0,
  overflow: 'hidden',
  opacity: 0,
  transition: 'width 140ms ease, opacity 140ms ease',
  [WHILE_WANTED]: { width: '28px', opacity: 1 },
  '@media (hover: none)': { width: '28px', opacity: 1 },
} as const;

const overlaySx = {
  width: '28px',
  '@media (hover: hover)': { position: 'absolute', right: 0 },
} as const;
