import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';
import type { DragEvent } from 'react';
import type { TodoDrag } from '../shared/useTodoDrag';

interface FocusEdgesProps {
  readonly drag: TodoDrag;
  readonly onDrop: (todoId: number) => void;
}

const TARGET = 'focus-edge';
const DEPTH = 28;

/**
 * The side strips start and end 28px from the corners, where the top and bottom ones lie, so that
 * no two overlap.
 */
const STRIPS = [
  { top: 0, left: 0, right: 0, height: DEPTH },
  { bottom: 0, left: 0, right: 0, height: DEPTH },
  { top: DEPTH, bottom: DEPTH, left: 0, width: DEPTH },
  { top: DEPTH, bottom: DEPTH, right: 0, width: DEPTH },
] as const;

/** Strips along the edges of the board: a card that is dropped there starts a focus session. */
export function FocusEdges({ drag, onDrop }: FocusEdgesProps) {
  const drop = (event: DragEvent) => {
    event.preventDefault();
    const todo = drag.takeDraggedTodo();
    if (todo) onDrop(todo.id);
  };
  return (
    <Box
      sx={({ palette }) => ({
        position: 'absolute',
        inset: 0,
        zIndex: 2,
        pointerEvents: 'none',
        boxShadow: `inset 0 0 ${DEPTH}px ${alpha(palette.primary.main, 0.6)}`,
        opacity: drag.isDragOver(TARGET) ? 1 : 0.25,
        transition: 'opacity 180ms ease',
        '& > *': { position: 'absolute', pointerEvents: 'auto' },
      })}
    >
      {STRIPS.map((place, index) => (
        <Box
          key={index}
          data-focus-edge
          data-drag-over={drag.isDragOver(TARGET)}
          onDragOver={(event) => drag.handleDragOver(event, TARGET)}
          onDragLeave={drag.handleDragLeave}
          onDrop={drop}
          style={place}
        />
      ))}
    </Box>
  );
}
