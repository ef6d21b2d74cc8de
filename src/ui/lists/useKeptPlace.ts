import { type RefObject, useLayoutEffect } from 'react';
import { findPlace, keepPlace } from '../../store/scrollPlaces';

/**
 * Puts a scrolling element where it was left, as soon as it is drawn and under each new name. Without a name it starts at its
 * top, and nothing is kept. A list that draws only some of its rows must begin at `findPlace` itself.
 */
export function useKeptPlace(area: RefObject<HTMLElement | null>, name: string | undefined): void {
  useLayoutEffect(() => {
    const element = area.current;
    if (!element) return;
    element.scrollTop = name === undefined ? 0 : findPlace(name);
    if (name === undefined) return;
    // Not at the end, when what was scrolled may have gone already.
    const keep = () => keepPlace(name, element.scrollTop);
    element.addEventListener('scroll', keep, { passive: true });
    return () => element.removeEventListener('scroll', keep);
  }, [area, name]);
}
