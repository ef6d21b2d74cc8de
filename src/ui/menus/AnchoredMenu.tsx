import Menu, { type MenuProps } from '@mui/material/Menu';
import type { PopoverOrigin } from '@mui/material/Popover';
import { type HTMLAttributes, type ReactNode, useCallback, useState } from 'react';
import { keepEvents } from '../../utils/dom/keepEvents';

/** A point of the window, or what was pressed. */
export type ContextMenuAnchor = { readonly x: number; readonly y: number } | { readonly el: Element | null };

type Size = Readonly<Record<'width' | 'height', number>>;

export interface AnchoredMenuProps extends Pick<MenuProps, 'sx'> {
  /** None while the menu is closed. */
  readonly anchor: ContextMenuAnchor | null | undefined;
  readonly onClose: () => void;
  /** In px. */
  readonly minWidth?: number;
  readonly paperProps?: HTMLAttributes<HTMLElement>;
  readonly children: ReactNode;
}

/**
 * A menu for a press, on the first side of it that has room. The kit would push a menu without room over the pointer, where a
 * second click chooses an entry.
 */
export function AnchoredMenu({
  anchor,
  onClose,
  minWidth = 180,
  paperProps,
  sx,
  children,
}: AnchoredMenuProps) {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  // It is measured before it is seen.
  const measure = useCallback((paper: HTMLElement | null) => {
    if (paper) setSize({ width: paper.offsetWidth, height: paper.offsetHeight });
  }, []);
  return (
    <Menu
      {...keepEvents}
      {...(anchor && placement(anchor, size))}
      open={Boolean(anchor)}
      onClose={onClose}
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
        onClose();
      }}
      sx={sx}
      slotProps={{ paper: { ...paperProps, ref: measure, sx: { minWidth } } }}
    >
      {children}
    </Menu>
  );
}

/** To the edge of the window, as the kit keeps it. */
const MARGIN = 16;

type Side = 'beneath' | 'above' | 'right' | 'left';

/** The corner of what was pressed, and that of the menu which lies on it. */
const CORNERS: Readonly<Record<Side, readonly [anchor: PopoverOrigin, menu: PopoverOrigin]>> = {
  beneath: [corner('bottom', 'right'), corner('top', 'right')],
  above: [corner('top', 'right'), corner('bottom', 'right')],
  right: [corner('top', 'right'), corner('top', 'left')],
  left: [corner('top', 'left'), corner('top', 'right')],
};

function placement(anchor: ContextMenuAnchor, menu: Size): Partial<MenuProps> {
  const isPoint = 'x' in anchor;
  const anchorEl = isPoint ? pointer(anchor) : anchor.el;
  const sides: readonly Side[] = isPoint
    ? ['right', 'left', 'beneath', 'above']
    : ['beneath', 'above', 'right', 'left'];
  const { top, right, bottom, left } = anchorEl?.getBoundingClientRect() ?? new DOMRect();
  const room: Readonly<Record<Side, number>> = {
    beneath: window.innerHeight - bottom - menu.height,
    above: top - menu.height,
    right: window.innerWidth - right - menu.width,
    left: left - menu.width,
  };
  const side = sides.find((one) => room[one] >= MARGIN) ?? 'beneath';
  const [anchorOrigin, transformOrigin] = CORNERS[side];
  return { anchorEl, anchorOrigin, transformOrigin };
}

/** Some callers leave a few pixels to the right of it themselves. */
function pointer({ x, y }: { readonly x: number; readonly y: number }) {
  return { nodeType: Node.ELEMENT_NODE, getBoundingClientRect: () => new DOMRect(x - 4, y, 5, 0) } as const;
}

function corner(vertical: 'top' | 'bottom', horizontal: 'left' | 'right'): PopoverOrigin {
  return { vertical, horizontal };
}
