import Menu, { type MenuProps } from '@mui/material/Menu';
import type { PopoverOrigin } from '@mui/material/Popover';
import { type HTMLAttributes, type ReactNode, useCallback, useMemo, useState } from 'react';
import { keepEvents } from '../../utils/dom/keepEvents';
import { isText } from '../../utils/dom/leftText';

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
 * A menu for a press, on the first side of it that has room, where it stays. The kit would push a menu without room over the
 * pointer, and move it along with its row, and the next click would choose another entry.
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
  const isPoint = Boolean(anchor && 'x' in anchor);
  const place = usePressedPlace(anchor);
  // Where it opens in a text, the browser would take the first entry for one reached by keyboard, with a ring.
  const isInText = useMemo(() => Boolean(anchor) && isText(document.activeElement), [anchor]);
  return (
    <Menu
      {...keepEvents}
      {...(place && placement(place, size, isPoint ? BESIDE_FIRST : BENEATH_FIRST))}
      open={Boolean(anchor)}
      onClose={onClose}
      disableAutoFocusItem={isInText}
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

const BENEATH_FIRST: readonly Side[] = ['beneath', 'above', 'right', 'left'];
const BESIDE_FIRST: readonly Side[] = ['right', 'left', 'beneath', 'above'];

function placement(place: DOMRect, menu: Size, sides: readonly Side[]): Partial<MenuProps> {
  const room: Readonly<Record<Side, number>> = {
    beneath: window.innerHeight - place.bottom - menu.height,
    above: place.top - menu.height,
    right: window.innerWidth - place.right - menu.width,
    left: place.left - menu.width,
  };
  const side = sides.find((one) => room[one] >= MARGIN) ?? 'beneath';
  const [anchorOrigin, transformOrigin] = CORNERS[side];
  const anchorEl = { nodeType: Node.ELEMENT_NODE, getBoundingClientRect: () => place } as const;
  return { anchorEl, anchorOrigin, transformOrigin };
}

/** As it was when the menu opened. */
function usePressedPlace(anchor: ContextMenuAnchor | null | undefined): DOMRect | undefined {
  const { el, x, y } = { el: null, x: undefined, y: undefined, ...anchor };
  return useMemo(() => {
    // Some callers leave a few pixels to the right of the pointer themselves.
    if (x !== undefined && y !== undefined) return new DOMRect(x - 4, y, 5, 0);
    return el?.getBoundingClientRect();
  }, [el, x, y]);
}

function corner(vertical: 'top' | 'bottom', horizontal: 'left' | 'right'): PopoverOrigin {
  return { vertical, horizontal };
}
