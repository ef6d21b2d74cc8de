import { useLayoutEffect, useRef, useState } from 'react';

/** The width or height of the element that gets the ref, in its own pixels; nothing until it has been measured. */
export function useElementSize(side: keyof ResizeObserverSize) {
  const element = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<number>();
  useLayoutEffect(() => {
    const box = element.current;
    if (!box) return;
    // Before the first picture: what the observer tells is drawn one later.
    setSize((side === 'inlineSize' ? box.offsetWidth : box.offsetHeight) || undefined);
    const observer = new ResizeObserver(([entry]) => setSize(entry?.borderBoxSize[0]?.[side]));
    observer.observe(box);
    return () => observer.disconnect();
  }, [side]);
  return [element, size] as const;
}
