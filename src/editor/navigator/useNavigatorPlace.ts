/*
 * Keeps a floating panel's position in state and hands it, with the mounted element, to the shared
 * dragging hook. The first opening finds a place, and each change of the panel's size finds one
 * anew; closing keeps the position.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { PanelPosition } from '../../ui/floatingPanel/panelPosition';
import { useDraggablePanel } from '../../ui/floatingPanel/useDraggablePanel';

export const NAVIGATOR_WIDTH = 360;
/** Assumed until the panel can be measured. */
export const NAVIGATOR_HEIGHT = 460;
export const NAVIGATOR_RIGHT_MARGIN = 24;
export const NAVIGATOR_BOTTOM_MARGIN = 24;
export const NAVIGATOR_MIN_MARGIN = 12;

/** The bottom right corner. */
export function defaultNavigatorPosition(): PanelPosition {
  // In a window of 1280 by 720 this gives 896 and 236. A width of 380 would give -4, so 12 is
  // taken.
  return {
    x: Math.max(NAVIGATOR_MIN_MARGIN, window.innerWidth - NAVIGATOR_WIDTH - NAVIGATOR_RIGHT_MARGIN),
    y: Math.max(NAVIGATOR_MIN_MARGIN, window.innerHeight - NAVIGATOR_HEIGHT - NAVIGATOR_BOTTOM_MARGIN),
  };
}

/** Where the panel lies: where it was left, and always inside the window. */
export function useNavigatorPlace(isOpen: boolean, persistKey: string) {
  const [panel, attachPanel] = useState<HTMLDivElement | null>(null);
  const [position, setPosition] = useState<PanelPosition | null>(null);
  const { restorePosition, dragging, handleDragStart } = useDraggablePanel({
    panelRef: useMemo(() => ({ current: panel }), [panel]),
    position,
    setPosition,
    margin: NAVIGATOR_MIN_MARGIN,
    estimatedWidth: NAVIGATOR_WIDTH,
    estimatedHeight: NAVIGATOR_HEIGHT,
    persistKey,
    findOwnPlace: defaultNavigatorPosition,
  });
  // Set during the render, so React renders again at once, before anything is drawn without a
  // place.
  if (isOpen && !position) setPosition(restorePosition(defaultNavigatorPosition()));

  // As long as no place has been found, null stays null.
  const placeAgain = useEffectEvent(() =>
    setPosition((now) => now && restorePosition(defaultNavigatorPosition())),
  );
  // It grows with its lists.
  useEffect(() => {
    if (!panel) return;
    const sizes = new ResizeObserver(placeAgain);
    sizes.observe(panel);
    return () => sizes.disconnect();
  }, [panel]);

  return { position, attachPanel, dragging, handleDragStart };
}
