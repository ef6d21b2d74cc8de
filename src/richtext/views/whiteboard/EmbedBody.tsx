/*
 * Frames the board in a box of fixed height and routes input between the board and the text around
 * it. While the board is only shown, the box takes the context menu and plain turns of the wheel
 * in the capture phase, before the board gets them. While it is edited, those go to the board. The
 * board is created once there is a note and the parent allows it; until then the box stands empty
 * at its full height, so the text below doesn't jump.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import type { KeyboardEvent, MouseEventHandler, WheelEvent } from 'react';
import { appearLateSx } from '../../../ui/styles/appearLateSx';
import { keepEvent } from '../../../utils/dom/keepEvents';
import { LazyWhiteboardEditor } from '../../../whiteboard/LazyWhiteboardEditor';
import type { EmbedState } from './useEmbedState';

const HEIGHT = '300px';
const EXPANDED_HEIGHT = 'max(420px, 72vh)';
const OWN_ESCAPE = '[role="dialog"], [role="menu"], input, textarea';

/** Who scrolls through the text would get stuck in each board. */
const scrollText = (event: WheelEvent) => event.ctrlKey || event.metaKey || event.stopPropagation();

/** The board's own menu is a list, and would get the spacing of the lists in the text. */
const boardMenuSx = {
  '&& .context-menu': { margin: 0, paddingLeft: 0, '& li': { margin: 0 }, '& hr': { marginBlock: '4px' } },
};

const OPENING = (
  <Box
    sx={{
      height: '100%',
      display: 'flex',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 1,
      fontSize: '13px',
      color: 'text.secondary',
      ...appearLateSx,
    }}
  >
    <CircularProgress size={16} />
    正在打开画布…
  </Box>
);

interface EmbedBodyProps {
  readonly embed: EmbedState;
  readonly isMounted: boolean;
  readonly onMenu: MouseEventHandler;
}

/** Holds the whiteboard, and decides which keys, clicks and turns of the wheel are meant for it. */
export function EmbedBody({ embed, isMounted, onMenu }: EmbedBodyProps) {
  const { note, isEditing, isExpanded } = embed;
  // An Escape that was already handled, or that comes from a dialog, a menu or a text field, is
  // left alone. Otherwise the first press collapses an expanded board and the next one calls
  // finish, because stepBack changes its meaning with isExpanded.
  const onEscape = (event: KeyboardEvent) => {
    const { key, defaultPrevented, target } = event;
    if (key !== 'Escape' || defaultPrevented || (target instanceof Element && target.closest(OWN_ESCAPE)))
      return;
    event.stopPropagation();
    embed.stepBack();
  };
  // scrollText stops the wheel without preventDefault, so the browser still scrolls the text. With
  // Ctrl or Meta held, the event goes on to the board.
  const handlers = isEditing
    ? { onContextMenu: keepEvent }
    : { onContextMenuCapture: onMenu, onWheelCapture: scrollText };

  return (
    <Box
      {...handlers}
      onKeyDown={onEscape}
      data-canvas-editing={isEditing || undefined}
      sx={{
        ...boardMenuSx,
        height: isExpanded ? EXPANDED_HEIGHT : HEIGHT,
        ...(!isEditing && { contentVisibility: 'auto', containIntrinsicSize: HEIGHT }),
      }}
    >
      {note && isMounted && (
        <LazyWhiteboardEditor
          noteId={note.id}
          viewOnly={!isEditing}
          fallback={OPENING}
          onIdleEscape={onEscape}
        />
      )}
    </Box>
  );
}
