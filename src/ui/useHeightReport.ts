import { useLayoutEffect, useRef } from 'react';

/** Tells the height of the element that gets the ref, now and after each change. `report` must stay the same. */
export function useHeightReport(report: (height: number) => void) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const box = element.current;
    if (!box) return;
    const observer = new ResizeObserver(() => report(box.offsetHeight));
    observer.observe(box);
    report(box.offsetHeight);
    return () => observer.disconnect();
  }, [report]);
  return element;
}
