/*
 * Holds the place and the size of a panel for as long as its component lives, and saves the size
 * whenever it is chosen anew. Two sizes are kept apart: the chosen one, which is saved, and the
 * shown one. Dragging the handle sets both, while a change of the window refits the shown one from
 * the chosen one.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import type { PanelPosition, Size } from '../../ui/floatingPanel/panelPosition';
import { useDraggablePanel } from '../../ui/floatingPanel/useDraggablePanel';
import {
  COMMAND_CENTER_MARGIN,
  defaultCommandCenterPosition,
  fitSize,
  loadCommandCenterSize,
  saveCommandCenterSize,
} from './geometry';

/** Where the panel lies and how large it is: as it was left, and always inside the window. */
export function useGeometry(isOpen: boolean, persistKey: string) {
  const panelRef = useRef<HTMLDivElement>(null);
  const [chosenSize, setChosenSize] = useState(() => loadCommandCenterSize(persistKey));
  const [size, setSize] = useState(chosenSize);
  const [position, setPosition] = useState<PanelPosition | null>(null);
  const { restorePosition, dragging, handleDragStart } = useDraggablePanel({
    panelRef,
    position,
    setPosition,
    margin: COMMAND_CENTER_MARGIN,
    estimatedWidth: size.width,
    estimatedHeight: size.height,
    persistKey,
    findOwnPlace: () => defaultCommandCenterPosition(fitWindow(chosenSize)),
  });
  // Set while rendering, so that React renders again before it goes on to the children. The check
  // for a null position ends the round.
  if (isOpen && !position) setPosition(restorePosition(defaultCommandCenterPosition(size)));

  useEffect(() => saveCommandCenterSize(persistKey, chosenSize), [persistKey, chosenSize]);
  useEffect(() => {
    // Starts from the chosen size, not the shown one: 900 wide becomes 700 - 12 - 12 = 676 in a
    // window of 700, and 900 again when the window is back at 1280.
    const fit = () => setSize(fitWindow(chosenSize));
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, [chosenSize]);

  // The pointer and the panel as they were at the press. Each move is measured from there, so that
  // rounding and limits don't add up.
  const grip = useRef<{ readonly x: number; readonly y: number; readonly panel: DOMRect } | null>(null);
  const resizeHandle = {
    onPointerDown: (event: PointerEvent) => {
      if (event.button !== 0 || !panelRef.current) return;
      event.preventDefault();
      // Moves keep coming here when the pointer leaves the handle, and a release or a cancel both
      // end in onLostPointerCapture.
      event.currentTarget.setPointerCapture(event.pointerId);
      grip.current = { x: event.clientX, y: event.clientY, panel: panelRef.current.getBoundingClientRect() };
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      if (!grip.current) return;
      const { x, y, panel } = grip.current;
      // The rectangle gives the first size and also the corner that stays put. From 400 wide, a
      // pointer that went from 800 to 850 makes 450, if there is room.
      const next = fitSize({ width: panel.width + clientX - x, height: panel.height + clientY - y }, panel);
      setSize(next);
      setChosenSize(next);
    },
    onLostPointerCapture: () => {
      grip.current = null;
    },
  };

  return { panelRef, size, position, dragging, handleDragStart, resizeHandle };
}

function fitWindow(size: Size): Size {
  // Reckons as if the panel stood at the top left margin, which is the most room that moving it
  // could give.
  return fitSize(size, { x: COMMAND_CENTER_MARGIN, y: COMMAND_CENTER_MARGIN });
}
