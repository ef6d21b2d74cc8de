import { type ReactNode, useEffect, useRef, useState } from 'react';
import { createDragAnimations } from './createDragAnimations';
import { DragAnimationContext } from './DragAnimationContext';
import { DragCardMotion } from './DragCardMotion';
import { DragOverlay } from './DragOverlay';
import { IDLE_DRAG_STATE } from './dragCard';

/** Wraps a window in which notes and todos can be dragged. Nothing but the card is drawn anew during a drag. */
export function DragAnimationProvider({ children }: { readonly children?: ReactNode }) {
  const [state, setState] = useState(IDLE_DRAG_STATE);
  const previewRef = useRef<HTMLDivElement>(null);
  const [card] = useState(() => new DragCardMotion(previewRef, setState));
  const [animations] = useState(() => createDragAnimations(card, previewRef));
  useEffect(() => () => card.dispose(), [card]);

  return (
    <DragAnimationContext value={animations}>
      {children}
      <DragOverlay state={state} previewRef={previewRef} />
    </DragAnimationContext>
  );
}
