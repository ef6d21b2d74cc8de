/*
 * Draws an editor command as a tile that can be picked up, and its double that follows the
 * pointer. A press or key on the tile goes to `startDrag` or `moveByKey` together with the tile's
 * place; the resulting `dragged` comes back through `moves`, fades the tile and makes DragGhost
 * appear. From then on the ghost is moved through its ref, without rendering.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Portal from '@mui/material/Portal';
import type { CSSObject } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type EditorCommand, findCommand } from '../../../editor/toolbar/editorCommands';
import type { PlacedCommand } from './commandLayout';
import type { CommandMoves } from './useCommandMoves';

/**
 * Shared by tile and ghost. The ghost's -16px offsets are half of these 32px and keep it centred
 * on the pointer, so they change together.
 */
const TILE_SX: CSSObject = {
  display: 'grid',
  placeItems: 'center',
  width: '32px',
  height: '32px',
  borderRadius: '8px',
};

interface CommandTileProps {
  readonly place: PlacedCommand;
  readonly command: EditorCommand;
  readonly moves: CommandMoves;
}

export function CommandTile({ place, command, moves: { dragged, startDrag, moveByKey } }: CommandTileProps) {
  // An empty title keeps tooltips away while anything is dragged. `touchAction: 'none'` below is
  // needed for touch: otherwise the browser may pan the page and cancel the pointer in mid-drag.
  return (
    <Tooltip title={dragged ? '' : command.label} placement="top" enterDelay={400}>
      <ButtonBase
        disableRipple
        aria-label={command.label}
        aria-keyshortcuts="ArrowLeft ArrowRight ArrowUp ArrowDown"
        data-command={place.id}
        onPointerDown={(event) => startDrag(place, event)}
        onKeyDown={(event) => moveByKey(place, event)}
        sx={{
          ...TILE_SX,
          backgroundColor: 'action.selected',
          opacity: dragged?.id === place.id ? 0.25 : 1,
          cursor: dragged ? 'grabbing' : 'grab',
          touchAction: 'none',
          '&.Mui-focusVisible': { outline: '2px solid', outlineColor: 'primary.main' },
        }}
      >
        <CommandSign command={command} />
      </ButtonBase>
    </Tooltip>
  );
}

/** The dragged command under the pointer. */
export function DragGhost({ moves: { dragged, ghost } }: { readonly moves: CommandMoves }) {
  // Undefined without a drag, and also for an id that has no command.
  const command = dragged && findCommand(dragged.id);
  if (!command) return null;
  // The style holds the starting point only. It stays the same during a drag, so a new render
  // doesn't undo the position that the pointer listener has written to the element.
  return (
    <Portal>
      <Box
        ref={ghost}
        aria-hidden
        style={{ translate: `${dragged.start.x}px ${dragged.start.y}px` }}
        sx={{
          ...TILE_SX,
          position: 'fixed',
          left: '-16px',
          top: '-16px',
          zIndex: 'tooltip',
          color: 'primary.contrastText',
          backgroundColor: 'primary.main',
          pointerEvents: 'none',
        }}
      >
        <CommandSign command={command} />
      </Box>
    </Portal>
  );
}

/**
 * A command without an icon is shown by the first character of its label.
 */
function CommandSign({ command: { icon: Icon, label } }: { readonly command: EditorCommand }) {
  return Icon ? <Icon sx={{ fontSize: '16px' }} /> : <b style={{ fontSize: 11 }}>{label.charAt(0)}</b>;
}
