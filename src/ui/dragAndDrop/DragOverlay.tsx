import Box from '@mui/material/Box';
import Portal from '@mui/material/Portal';
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import { glassSx } from '../../theme/glass';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { DragCardContent } from './DragCardContent';
import { DRAG_EASING, type DragCardState, moveCardTo } from './dragCard';
import { EdgeGlow } from './EdgeGlow';

interface DragOverlayProps {
  readonly state: DragCardState;
  readonly previewRef: RefObject<HTMLDivElement | null>;
}

const LAYER = 99_999;

/** The card that follows the pointer, above everything else, and the glow along the window's edge. */
export function DragOverlay({ state, previewRef }: DragOverlayProps) {
  const { isDragging, draggedItem, draggedItemType } = state;
  if (!isDragging || !draggedItem || !draggedItemType) return null;
  const isNearBoundary = state.isNearBoundary && !state.hoverTarget?.calendarDay; // a day there goes first
  const isHighlighted = isNearBoundary || !!(state.hoverTarget?.quadrant || state.hoverTarget?.calendarDay);
  return (
    <Portal>
      <EdgeGlow edge={isNearBoundary ? state.boundaryPosition : null} layer={LAYER - 1} />
      <DragCard state={state} previewRef={previewRef} isHighlighted={isHighlighted}>
        <DragCardContent
          item={draggedItem}
          itemType={draggedItemType}
          isNearBoundary={isNearBoundary}
          hoverTarget={state.hoverTarget}
          isHighlighted={isHighlighted}
        />
      </DragCard>
    </Portal>
  );
}

interface DragCardProps extends DragOverlayProps {
  readonly isHighlighted: boolean;
  readonly children: ReactNode;
}

function DragCard({ state, previewRef, isHighlighted, children }: DragCardProps) {
  const { phase, origin } = state;
  const [isCalm] = useState(prefersReducedMotion);
  const isLifted = useLift(phase, state.draggedItem);

  // The pointer moves this box past React, so its place is no style that React could set back.
  useLayoutEffect(() => {
    const style = previewRef.current?.style;
    if (!style || (phase !== 'dragging' && phase !== 'returning')) return;
    style.transition = phase === 'returning' && !isCalm ? `transform 240ms ${DRAG_EASING}` : 'none';
    style.transform = moveCardTo(origin);
  }, [phase, origin, isCalm, previewRef]);

  return (
    <Box
      ref={previewRef}
      sx={{ position: 'fixed', top: 0, left: 0, width: state.width, zIndex: LAYER, pointerEvents: 'none' }}
    >
      <Box
        style={{
          transform: isCalm ? 'none' : transformCard(phase, isLifted, isHighlighted),
          transformOrigin: `${state.grabOffset.x}px ${state.grabOffset.y}px`,
          opacity: phase === 'dragging' ? 1 : 0,
        }}
        sx={(theme) => ({
          ...glassSx(theme, 'window', { radius: 'md', shadow: isLifted ? 'menu' : undefined }),
          ...(isHighlighted && { borderColor: 'primary.main' }),
          padding: '10px 12px',
          color: 'text.primary',
          // The page cuts all transitions short for whoever wants less motion; a fade without any movement may stay.
          transition: isCalm ? 'opacity 120ms linear !important' : transitionCard(phase),
        })}
      >
        {children}
      </Box>
    </Box>
  );
}

/** False for the first frame of a drag, so that there is something to rise from. */
function useLift(phase: DragCardState['phase'], item: DragCardState['draggedItem']): boolean {
  const [liftedItem, setLiftedItem] = useState<DragCardState['draggedItem']>(null);
  useEffect(() => {
    if (phase !== 'dragging') return;
    const frame = requestAnimationFrame(() => setLiftedItem(item));
    return () => cancelAnimationFrame(frame);
  }, [phase, item]);
  return liftedItem === item;
}

function transformCard(phase: DragCardState['phase'], isLifted: boolean, isHighlighted: boolean): string {
  if (phase === 'dropped') return 'scale(0.88)';
  if (phase !== 'dragging' || !isLifted) return 'none';
  return isHighlighted ? 'scale(0.97)' : 'scale(1.03) rotate(-1.2deg)';
}

function transitionCard(phase: DragCardState['phase']): string {
  return [
    `transform ${phase === 'dropped' ? 180 : 200}ms ${DRAG_EASING}`,
    `box-shadow 200ms ${DRAG_EASING}`,
    'border-color 160ms ease',
    // On its way back the card stays visible until it has nearly arrived.
    phase === 'returning' ? 'opacity 160ms ease 90ms' : 'opacity 180ms ease',
  ].join(', ');
}
