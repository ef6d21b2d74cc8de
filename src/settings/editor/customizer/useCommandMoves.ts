/*
 * Turns pointer and key events on command tiles into a new layout and saves it. A press sets
 * `dragged`, which makes an effect listen on the window; moves update the gap, and the release
 * computes the new layout and clears both states. Arrow keys skip all that and save at once. The
 * layout itself isn't held here: it comes back through the argument after the save.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type CommandLayout, type Gap, gapForKey, moveCommand, type PlacedCommand } from './commandLayout';
import { findGap, type Point } from './findGap';
import { saveLayout } from './menuSettings';

export type CommandMoves = ReturnType<typeof useCommandMoves>;

/** Moves commands between the zones inside `board`, by dragging and by the arrow keys. */
export function useCommandMoves(layout: CommandLayout) {
  const board = useRef<HTMLDivElement>(null);
  const ghost = useRef<HTMLDivElement>(null);
  const [dragged, setDragged] = useState<PlacedCommand & { readonly start: Point }>();
  const [gap, setGap] = useState<Gap>();

  useEffect(() => {
    if (!dragged) return;
    // Latches on the first real movement, so a drag that returns to its start still counts, while
    // a plain click saves nothing.
    let hasMoved = false;
    const gapAt = (point: Point) => (board.current ? findGap(board.current, layout, point) : undefined);
    const follow = (event: globalThis.PointerEvent) => {
      event.preventDefault();
      hasMoved ||= event.x !== dragged.start.x || event.y !== dragged.start.y;
      // Past React: the tiles are drawn anew only when the gap changes.
      ghost.current?.style.setProperty('translate', `${event.x}px ${event.y}px`);
      const next = gapAt(event);
      // Returning the previous object for an equal gap lets React skip the render.
      setGap((last) => (last?.zone === next?.zone && last?.index === next?.index ? last : next));
    };
    const end = () => {
      setDragged(undefined);
      setGap(undefined);
    };
    const drop = (event: globalThis.PointerEvent) => {
      // Found anew from the release point, since the `gap` state may lag behind. Outside the zones
      // there is no target and the layout stays.
      const target = hasMoved && gapAt(event);
      if (target) saveLayout(moveCommand(layout, dragged, target));
      end();
    };
    // Passed as the listener options, of which its `signal` is read, so one abort removes all
    // three listeners.
    const listening = new AbortController();
    window.addEventListener('pointermove', follow, listening);
    window.addEventListener('pointerup', drop, listening);
    window.addEventListener('pointercancel', end, listening);
    return () => listening.abort();
  }, [dragged, layout]);

  // In another zone the tile is another element, and the focus has to follow it.
  const movedByKey = useRef<string>(undefined);
  // Runs after each render, but the id is cleared on reading, so the focus is moved once per key
  // move.
  useLayoutEffect(() => {
    const id = movedByKey.current;
    movedByKey.current = undefined;
    if (id) board.current?.querySelector<HTMLElement>(`[data-command="${id}"]`)?.focus();
  });

  return {
    board,
    ghost,
    dragged,
    gap,
    startDrag(command: PlacedCommand, event: PointerEvent) {
      // Only the main button, or a touch, starts a drag.
      if (event.button !== 0) return;
      event.preventDefault();
      setDragged({ ...command, start: { x: event.clientX, y: event.clientY } });
    },
    moveByKey(command: PlacedCommand, event: KeyboardEvent) {
      const target = gapForKey(layout, command, event.key);
      // A key that leads nowhere keeps its usual effect, as `preventDefault` comes after this.
      if (!target) return;
      event.preventDefault();
      // Set before the save, because the save causes the render whose effect reads it.
      movedByKey.current = command.id;
      saveLayout(moveCommand(layout, command, target));
    },
  };
}
