import { type RefObject, useLayoutEffect, useState } from 'react';

const MARGIN = 500;

/** Whether an element is, or has ever been, within 500 px of what can be seen. */
export function useHasComeNear(ref: RefObject<HTMLElement | null>): boolean {
  const [isNear, setIsNear] = useState(false);
  useLayoutEffect(() => {
    const element = ref.current;
    if (isNear || !element) return;
    if (typeof IntersectionObserver === 'undefined' || isNearWindow(element)) return setIsNear(true);
    // The text scrolls in a box of its own, which hides from the window whatever lies beyond its edges.
    const options = { rootMargin: `${MARGIN}px 0px`, scrollMargin: `${MARGIN}px 0px` };
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && setIsNear(true),
      options,
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [ref, isNear]);
  return isNear;
}

/** The editor may draw a view before it puts it into the page. It has no height then. */
function isNearWindow(element: HTMLElement): boolean {
  const { top, bottom, height } = element.getBoundingClientRect();
  return height > 0 && bottom >= -MARGIN && top <= window.innerHeight + MARGIN;
}
