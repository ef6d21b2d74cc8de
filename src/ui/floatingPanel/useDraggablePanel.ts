import {
  type Dispatch,
  type MouseEvent as ReactMouseEvent,
  type RefObject,
  type SetStateAction,
  useCallback,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { windowSize } from '../../utils/dom/windowSize';
import {
  clampInside,
  loadPanelPosition,
  type PanelPosition,
  type Size,
  savePanelPosition,
} from './panelPosition';

interface DraggablePanelOptions {
  readonly panelRef: RefObject<HTMLElement | null>;
  /** None until the panel has been placed. */
  readonly position: PanelPosition | null;
  readonly setPosition: Dispatch<SetStateAction<PanelPosition | null>>;
  readonly margin?: number;
  readonly estimatedWidth?: number;
  readonly estimatedHeight?: number;
  /** Where the place that the user chose outlives the window. */
  readonly persistKey?: string | null;
  /** Where it belongs until the user has dragged it. Without this it stays where it was pushed. */
  readonly findOwnPlace?: () => PanelPosition;
}

interface DraggablePanel {
  readonly dragging: boolean;
  /** Goes to the mouse-down of the handle. */
  readonly handleDragStart: (event: ReactMouseEvent) => void;
  readonly clampPosition: (x: number, y: number) => PanelPosition;
  /** Where the user has put the panel, or the fallback: inside the window in either case. */
  readonly restorePosition: (fallback: PanelPosition) => PanelPosition;
}

interface Drag {
  readonly panel: HTMLElement;
  readonly grip: PanelPosition;
  readonly size: Size;
  next: PanelPosition;
  hasMoved: boolean;
  frame: number | null;
}

/** Lets a floating panel be dragged inside the window. */
export function useDraggablePanel({
  panelRef,
  position,
  setPosition,
  margin = 12,
  estimatedWidth = 320,
  estimatedHeight = 240,
  persistKey = null,
  findOwnPlace,
}: DraggablePanelOptions): DraggablePanel {
  const drag = useRef<Drag | null>(null);
  const [dragging, setDragging] = useState(false);

  const clampPosition = useCallback(
    (x: number, y: number) => {
      const measured = panelRef.current?.getBoundingClientRect();
      const size =
        measured?.width && measured.height ? measured : { width: estimatedWidth, height: estimatedHeight };
      return clampInside({ x, y }, size, windowSize(), margin);
    },
    [panelRef, estimatedWidth, estimatedHeight, margin],
  );

  const restorePosition = (fallback: PanelPosition) => {
    const { x, y } = loadPanelPosition(persistKey) ?? fallback;
    return clampPosition(x, y);
  };

  const handleDragStart = (event: ReactMouseEvent) => {
    const panel = panelRef.current;
    if (event.button !== 0 || !panel) return;
    event.preventDefault(); // no text is to be selected on the way
    const { left, top, width, height } = panel.getBoundingClientRect();
    const start = { x: left, y: top };
    drag.current = {
      panel,
      grip: { x: event.clientX - left, y: event.clientY - top },
      size: { width, height },
      next: start,
      hasMoved: false,
      frame: null,
    };
    setDragging(true);
    setPosition(start);
  };

  useEffect(() => {
    if (!dragging) return;
    const move = (event: MouseEvent) => {
      if (drag.current) follow(drag.current, event, margin);
    };
    const release = () => {
      const ended = drag.current;
      drag.current = null;
      if (ended) {
        cancelFrame(ended);
        place(ended);
        setPosition(ended.next);
        // Where a narrow window has pushed it nobody chose, so a mere click on the handle keeps nothing.
        if (ended.hasMoved) savePanelPosition(persistKey, ended.next);
      }
      setDragging(false);
    };
    window.addEventListener('mousemove', move);
    window.addEventListener('mouseup', release);
    return () => {
      window.removeEventListener('mousemove', move);
      window.removeEventListener('mouseup', release);
      if (drag.current) cancelFrame(drag.current);
    };
  }, [dragging, margin, persistKey, setPosition]);

  const isPlaced = position !== null;
  const keepInside = useEffectEvent(() =>
    setPosition((current) => {
      if (!current) return current;
      const next = restorePosition(findOwnPlace?.() ?? current);
      return next.x === current.x && next.y === current.y ? current : next;
    }),
  );
  useEffect(() => {
    if (!isPlaced) return;
    window.addEventListener('resize', keepInside);
    return () => window.removeEventListener('resize', keepInside);
  }, [isPlaced]);

  return { dragging, handleDragStart, clampPosition, restorePosition };
}

/** Any number of moves costs one write of the panel's style for each frame, and draws nothing anew. */
function follow(drag: Drag, pointer: MouseEvent, margin: number): void {
  const wished = { x: pointer.clientX - drag.grip.x, y: pointer.clientY - drag.grip.y };
  drag.next = clampInside(wished, drag.size, windowSize(), margin);
  drag.hasMoved = true;
  drag.frame ??= requestAnimationFrame(() => {
    drag.frame = null;
    place(drag);
  });
}

function place({ panel, next }: Drag): void {
  panel.style.left = `${next.x}px`;
  panel.style.top = `${next.y}px`;
}

function cancelFrame(drag: Drag): void {
  if (drag.frame !== null) cancelAnimationFrame(drag.frame);
  drag.frame = null;
}
