import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { shallow } from 'zustand/shallow';
import type { Anchor } from './anchors';
import { type MenuPlace, type Placement, placeFloatingMenu } from './placeFloatingMenu';

export interface PositionOptions extends Placement {
  readonly containerRef: RefObject<HTMLElement | null>;
}

type Position = Partial<MenuPlace> & { readonly visibility: 'visible' | 'hidden' };

const HIDDEN: Position = { top: 0, left: 0, visibility: 'hidden' };

/** Keeps a menu by its anchor. That is asked for anew each time, since it moves in the window when the text scrolls. */
export function useFloatingMenuPosition(
  findAnchor: () => Anchor | null,
  { containerRef, ...placement }: PositionOptions,
) {
  const menuRef = useRef<HTMLDivElement>(null);
  const [position, setPosition] = useState(HIDDEN);

  const measure = (): Position => {
    const [menu, container, anchor] = [menuRef.current, containerRef.current, findAnchor()];
    if (!menu || !container || !anchor) return HIDDEN;
    const { top, left } = container.getBoundingClientRect();
    const { scrollTop, scrollLeft, clientWidth, clientHeight } = container;
    const frame = { top, left, scrollTop, scrollLeft, clientWidth, clientHeight };
    const size = { width: menu.offsetWidth, height: menu.offsetHeight };
    return { ...placeFloatingMenu(anchor, size, frame, placement), visibility: 'visible' };
  };
  const place = useEffectEvent(() => {
    const next = measure();
    if (!shallow(next, position)) setPosition(next);
  });

  useLayoutEffect(() => {
    place();
    // Views in the text may be drawn a moment later.
    const frame = requestAnimationFrame(place);
    return () => cancelAnimationFrame(frame);
  });
  useEffect(() => {
    const listening = new AbortController();
    const options = { signal: listening.signal, passive: true, capture: true };
    window.addEventListener('resize', place, options);
    // Captured, because a wide table scrolls by itself.
    containerRef.current?.addEventListener('scroll', place, options);
    return () => listening.abort();
  }, [containerRef]);

  return { menuRef, position };
}
