import { useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

/** The width or height of the element that gets the ref, in its own pixels; nothing until it has been measured. */
export function useElementSize(side: keyof ResizeObserverSize) {
  const element = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<number>();
  useLayoutEffect(() => {
    const box = element.current;
    if (!box) return;
    // Before the first picture: the observer tells only after it.
    setSize((side === 'inlineSize' ? box.offsetWidth : box.offsetHeight) || undefined);
    // Also before the next one, or a card that grows would lie over the one below it for a moment.
    const observer = new ResizeObserver(([entry]) =>
      flushSync(() => setSize(entry?.borderBoxSize[0]?.[side])),
    );
    observer.observe(box);
    return () => observer.disconnect();
  }, [side]);
  return [element, size] as const;
}
