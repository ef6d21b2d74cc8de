/*
 * Tracks a drag within the rail and hands the finished move to the order store. onDragStart sets
 * the source, onDragOver and onDragLeave set and clear the target that shows the drop line, and
 * onDrop calls reorder. Both a drop and the end of a drag go back to NO_DRAG, so a cancelled drag
 * leaves no marks.
 */
import { type DragEvent, useMemo, useState } from 'react';
import { useLatest } from '../../utils/hooks/useLatest';
import type { DropSide, RailDragHandlers } from './NavRailButton';
import { useSidebarOrderStore } from './useSidebarOrderStore';

interface RailDrag {
  readonly source: string | null;
  readonly target: { readonly id: string; readonly side: DropSide } | null;
}

const NO_DRAG: RailDrag = { source: null, target: null };

/** Lets the user put the entries into another order. `ids` are the entries as they are shown. */
export function useRailDrag(ids: readonly string[]): RailDrag & { readonly handlers: RailDragHandlers } {
  const [drag, setDrag] = useState(NO_DRAG);
  // The handlers are made once and would otherwise keep seeing the ids and the source of the first
  // render.
  const latest = useLatest({ ids, source: drag.source });

  const handlers = useMemo<RailDragHandlers>(
    () => ({
      onDragStart: (id, event) => {
        event.dataTransfer.setData('text/plain', id);
        event.dataTransfer.effectAllowed = 'move';
        setDrag({ source: id, target: null });
      },
      onDragOver: (id, event) => {
        // Without this the browser allows no drop here.
        event.preventDefault();
        event.dataTransfer.dropEffect = 'move';
        // Taken before the state update runs, as currentTarget holds only while the event is
        // handled.
        const side = findSide(event);
        setDrag((now) => mark(now, id, side));
      },
      onDragLeave: (id, event) => {
        if (!isWithin(event)) setDrag((now) => (now.target?.id === id ? { ...now, target: null } : now));
      },
      onDrop: (id, event) => {
        event.preventDefault();
        const source = latest.current.source ?? event.dataTransfer.getData('text/plain');
        const isAfter = findSide(event) === 'after';
        useSidebarOrderStore.getState().reorder(latest.current.ids, source, id, isAfter);
        setDrag(NO_DRAG);
      },
      onDragEnd: () => setDrag(NO_DRAG),
    }),
    [],
  );

  return { ...drag, handlers };
}

function mark(drag: RailDrag, id: string, side: DropSide): RailDrag {
  if (id === drag.source) return drag.target ? { ...drag, target: null } : drag;
  // dragover keeps firing while the pointer rests, and returning the same object lets React skip
  // the work.
  if (id === drag.target?.id && side === drag.target.side) return drag;
  return { ...drag, target: { id, side } };
}

function findSide({ clientY, currentTarget }: DragEvent): DropSide {
  const { top, height } = currentTarget.getBoundingClientRect();
  // With a top of 100 and a height of 36 the middle is 118: there it is still before, and at 119
  // after.
  return clientY > top + height / 2 ? 'after' : 'before';
}

/** The pointer has only moved on to the icon in the button. */
function isWithin({ relatedTarget, currentTarget }: DragEvent): boolean {
  return relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
}
