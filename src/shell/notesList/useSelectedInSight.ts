import { type RefObject, useLayoutEffect } from 'react';
import type { PageNote } from '../../../common/types/notes/note';

interface SelectedRow {
  readonly noteId: PageNote['id'] | null;
  /** Its place in the list; -1 when it isn't there. */
  readonly index: number;
  readonly height: number;
}

/** Of those that stood in the list, by the list's place. */
const lastSelected = new Map<string, SelectedRow['noteId']>();

/** Another note than the last is shown in its list also when it was chosen or made elsewhere. One that is clicked is in sight. */
export function useSelectedInSight(
  area: RefObject<HTMLElement | null>,
  place: string | undefined,
  { noteId, index, height }: SelectedRow,
): void {
  useLayoutEffect(() => {
    // A note can be selected before it stands in the list.
    if (place === undefined || (noteId !== null && index < 0)) return;
    const isOther = lastSelected.has(place) && lastSelected.get(place) !== noteId;
    lastSelected.set(place, noteId);
    if (isOther && noteId !== null && area.current) bringIntoSight(area.current, index * height, height);
  }, [area, place, noteId, index, height]);
}

/** A row that was clicked may stand half behind an edge, and moves no further than it must. */
function bringIntoSight(area: HTMLElement, top: number, height: number): void {
  const { scrollTop, clientHeight } = area;
  const above = scrollTop - top;
  const below = top + height - (scrollTop + clientHeight);
  if (above <= 0 && below <= 0) return;
  const isOutOfSight = above >= height || below >= height;
  if (isOutOfSight) area.scrollTop = top - (clientHeight - height) / 2;
  else area.scrollTop += above > 0 ? -above : below;
}
