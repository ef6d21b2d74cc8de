import { type PointerEvent, type RefObject, useLayoutEffect, useState } from 'react';
import { availableWidth, DEFAULT_WIDTH, loadWidth, saveWidth, toWidth } from './sidebarWidth';

interface Grip {
  readonly pointerX: number;
  readonly width: number;
}

/** The width of the sidebar: the user's own, or less where the window is too narrow for it. */
export function useColumnWidth(column: RefObject<HTMLElement | null>, isOverlay: boolean) {
  const [chosenWidth, setChosenWidth] = useState(loadWidth);
  const [grip, setGrip] = useState<Grip | null>(null);
  const width = Math.min(chosenWidth, availableWidth(useRoom(column), isOverlay));

  const release = () => {
    if (grip) saveWidth(chosenWidth);
    setGrip(null);
  };
  const handle = {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if (event.button !== 0) return;
      // The handle hears of the pointer wherever it goes, and the page keeps the handle's cursor.
      event.currentTarget.setPointerCapture(event.pointerId);
      setGrip({ pointerX: event.clientX, width });
    },
    onPointerMove: ({ clientX }: PointerEvent) => {
      if (grip) setChosenWidth(toWidth(grip.width + clientX - grip.pointerX));
    },
    onLostPointerCapture: release,
    onDoubleClick: () => {
      setChosenWidth(DEFAULT_WIDTH);
      saveWidth(DEFAULT_WIDTH);
    },
  };
  return { width, isResizing: grip !== null, handle };
}

/** How wide the element around the column is. */
function useRoom(column: RefObject<HTMLElement | null>): number | undefined {
  const [room, setRoom] = useState<number>();
  useLayoutEffect(() => {
    const parent = column.current?.parentElement;
    if (!parent) return;
    const measure = () => setRoom(parent.clientWidth);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(parent);
    return () => observer.disconnect();
  }, [column]);
  return room;
}
