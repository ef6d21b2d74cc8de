import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';

interface SelectedRow {
  readonly noteId: PageNote['id'] | null;
  /** Its place in the list; -1 when it isn't there. */
  readonly index: number;
  readonly height: number;
}

/** What was selected in each list when it was last drawn, by the list's place. */
const lastSelected = new Map<string, SelectedRow['noteId']>();

let isAwaited = false;

/** For a note that may be new anywhere in the list: the lists bring the next one that is selected into sight. */
export function bringNextIntoSight(): void {
  isAwaited = true;
}

/** A list that comes back after another note was selected elsewhere, or in a search, shows that one. */
export function useSelectedInSight(
  area: RefObject<HTMLElement | null>,
  place: string | undefined,
  { noteId, index, height }: SelectedRow,
): void {
  const shownPlace = useRef<string>(undefined);
  useLayoutEffect(() => {
    const comesBack = shownPlace.current !== place;
    shownPlace.current = place;
    if (place === undefined) return;
    const isOther = lastSelected.has(place) && lastSelected.get(place) !== noteId;
    lastSelected.set(place, noteId);
    if (!isOther || !(comesBack || isAwaited) || index < 0 || !area.current) return;
    isAwaited = false;
    bringIntoSight(area.current, index * height, height);
  }, [area, place, noteId, index, height]);
}

function bringIntoSight(area: HTMLElement, top: number, height: number): void {
  const { scrollTop, clientHeight } = area;
  if (top >= scrollTop && top + height <= scrollTop + clientHeight) return;
  area.scrollTop = top - (clientHeight - height) / 2;
}
