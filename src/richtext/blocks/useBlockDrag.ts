/*
 * Turns pointer events on block buttons into either a toggle or a drop. A press is remembered in a
 * ref, and once it strays far enough the drag becomes state, so that the caller can draw it.
 * Release reports the drop and holds back the click that may follow it. Distances are compared in
 * the coordinates of the scrolled content, as the measured boxes are.
 */
import { type PointerEvent, type RefObject, useRef, useState } from 'react';
import type { MeasuredBlock } from './topLevelBlocks';

/** A press that strays no further is a click. */
const CLICK_DISTANCE = 4;

export interface BlockDrag {
  readonly movingIds: readonly string[];
  /** How many of the blocks that stay lie above the pointer. */
  readonly dropIndex: number;
}

interface Press {
  readonly pointerId: number;
  readonly x: number;
  readonly y: number;
  readonly movingIds: readonly string[];
}

interface DragOptions {
  readonly containerRef: RefObject<HTMLElement | null>;
  readonly blocks: readonly MeasuredBlock[];
  readonly selectedIds: readonly string[];
  readonly onToggle: (id: string) => void;
  readonly onDrop: (drag: BlockDrag) => void;
}

/** Tells a click on a check button from a drag of it. The handlers go on what holds all the buttons. */
export function useBlockDrag({ containerRef, blocks, selectedIds, onToggle, onDrop }: DragOptions) {
  const press = useRef<Press | null>(null);
  // A ref, as the click handler must see it at once, without a render in between.
  const hasJustDragged = useRef(false);
  const [drag, setDrag] = useState<BlockDrag | null>(null);

  const dragAt = (event: PointerEvent): BlockDrag | null => {
    const container = containerRef.current;
    if (press.current?.pointerId !== event.pointerId || !container) return null;
    const { x, y, movingIds } = press.current;
    // The distance counts just until a drag has begun, so coming back to the start doesn't turn it
    // into a click. A stray of 3 by 2 is about 3.6 and still a click, 3 by 3 is about 4.2 and a
    // drag.
    if (!drag && Math.hypot(event.clientX - x, event.clientY - y) <= CLICK_DISTANCE) return null;
    const level = event.clientY - container.getBoundingClientRect().top + container.scrollTop;
    // A block lies above once the pointer is past its middle. With a top of 400 and a height of 80
    // that is from a level just over 440.
    const above = stayingBlocks(blocks, movingIds).filter(({ top, height }) => top + height / 2 < level);
    return { movingIds, dropIndex: above.length };
  };
  const end = () => {
    press.current = null;
    setDrag(null);
  };

  const handlers = {
    onPointerDown: ({ target, button, pointerId, clientX: x, clientY: y }: PointerEvent) => {
      const id = blockIdOf(target);
      if (!id || button !== 0 || !(target instanceof Element)) return;
      // Later events of this pointer keep going to the button, and bubble to these handlers, even
      // when it leaves the button.
      target.setPointerCapture(pointerId);
      // A press on a selected block drags the whole selection, one on another block that block
      // alone.
      press.current = { pointerId, x, y, movingIds: selectedIds.includes(id) ? selectedIds : [id] };
    },
    onPointerMove: (event: PointerEvent) => {
      const next = dragAt(event);
      // Before the first drag state the right side is undefined, so an index of 0 starts one too.
      // Later moves within the same gap cause no render.
      if (next && next.dropIndex !== drag?.dropIndex) setDrag(next);
    },
    onPointerUp: (event: PointerEvent) => {
      if (press.current?.pointerId !== event.pointerId) return;
      // Must come before the press is cleared, as it reads the press.
      const dropped = dragAt(event);
      end();
      if (!dropped) return;
      hasJustDragged.current = true;
      // Cleared in a later task, so a click dispatched right after the release still finds the
      // flag set.
      setTimeout(() => {
        hasJustDragged.current = false;
      });
      onDrop(dropped);
    },
    onPointerCancel: end,
    onClick: ({ target }: { readonly target: EventTarget }) => {
      const id = blockIdOf(target);
      if (id && !hasJustDragged.current) onToggle(id);
    },
  };
  return { drag, handlers };
}

export function stayingBlocks(
  blocks: readonly MeasuredBlock[],
  movingIds: readonly string[],
): MeasuredBlock[] {
  const moving = new Set(movingIds);
  return blocks.filter(({ id }) => !moving.has(id));
}

function blockIdOf(target: EventTarget): string | undefined {
  return target instanceof HTMLElement ? target.dataset.blockId : undefined;
}
