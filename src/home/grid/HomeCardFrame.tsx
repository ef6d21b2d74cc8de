/*
 * Gives a card its place in the grid and switches it between use and editing. The content's
 * measured height becomes a number of grid rows, so a card that grows takes more of them. In use,
 * a right click can offer to pin the card. In editing, the content is inert, and the whole frame
 * can be dragged and takes drops.
 */
import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { DragEvent, MouseEvent, ReactNode } from 'react';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { useElementSize } from '../useElementSize';
import { CardEditBar, type CardEditBarProps } from './CardEditBar';
import { rowSpan } from './gridLayout';

interface HomeCardFrameProps extends CardEditBarProps {
  readonly editing: boolean;
  /** Another card would be dropped here. */
  readonly dragOver: boolean;
  readonly onDragStart: () => void;
  readonly onDragOver: () => void;
  readonly onDrop: () => void;
  readonly onDragEnd: () => void;
  readonly children: ReactNode;
}

/** A card's place in the grid, as high as its content. While the page is edited, it is the card's handle. */
export function HomeCardFrame(props: HomeCardFrameProps) {
  const { wide, editing, dragOver, onPinToDesktop, children } = props;
  // Measured on the inner box, not on the grid item: the item's height follows from the row span,
  // and the span would then depend on itself.
  const [content, height] = useElementSize('blockSize');
  const [menu, openMenu] = useContextMenu();
  const offerPin = (event: MouseEvent) => {
    // Returning before `preventDefault` leaves the browser's own menu in place when there is
    // nothing to offer.
    if (editing || !onPinToDesktop) return;
    event.preventDefault();
    const item = { label: '固定到桌面', icon: <OpenWindowIcon fontSize="small" />, onClick: onPinToDesktop };
    openMenu({ x: event.clientX, y: event.clientY }, [item]);
  };

  return (
    <Box
      style={{ gridRowEnd: `span ${rowSpan(height)}` }}
      sx={[{ minWidth: 0 }, Boolean(wide) && { gridColumn: { md: 'span 2' } }]}
    >
      <Box
        ref={content}
        {...(editing && dragHandlers(props))}
        onContextMenu={offerPin}
        sx={[{ position: 'relative' }, editing && ((theme) => editingSx(theme, dragOver))]}
      >
        <div inert={editing}>{children}</div>
        {editing && <Box sx={{ position: 'absolute', inset: 0 }} />}
        {editing && <CardEditBar {...props} />}
      </Box>
      <ItemContextMenu {...menu} />
    </Box>
  );
}

function dragHandlers({ onDragStart, onDragOver, onDrop, onDragEnd }: HomeCardFrameProps) {
  // Cancelling `dragover` is what permits a drop, and cancelling `drop` keeps the browser from
  // handling the dragged data itself.
  const accepting = (handle: () => void) => (event: DragEvent) => {
    event.preventDefault();
    handle();
  };
  // Spread onto the frame only in editing, so that in use a card can't be dragged by its frame.
  return {
    draggable: true,
    onDragStart: (event: DragEvent) => {
      event.dataTransfer.effectAllowed = 'move';
      onDragStart();
    },
    onDragOver: accepting(onDragOver),
    onDrop: accepting(onDrop),
    onDragEnd,
  };
}

/**
 * An outline takes no room, unlike a border, so entering editing changes neither the measured
 * height nor the row span. The drop target gets a solid, stronger line.
 */
function editingSx({ palette }: Theme, isTarget: boolean): CSSObject {
  const color = alpha(palette.primary.main, isTarget ? 0.9 : 0.4);
  return {
    borderRadius: '14px',
    outline: `1.5px ${isTarget ? 'solid' : 'dashed'} ${color}`,
    outlineOffset: '2px',
    cursor: 'grab',
  };
}
