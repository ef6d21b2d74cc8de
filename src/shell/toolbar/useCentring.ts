import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { fitsInMiddle } from './fitsInMiddle';

type GroupRef = RefObject<HTMLDivElement | null>;

interface Centring {
  readonly isCentred: boolean;
  readonly bar: GroupRef;
  readonly left: GroupRef;
  readonly center: GroupRef;
  readonly right: GroupRef;
}

/** Measures whether the middle group of a toolbar has room in the exact middle. Until it is known, it hasn't. */
export function useCentring(): Centring {
  const [isCentred, setCentred] = useState(false);
  const bar: GroupRef = useRef(null);
  const left: GroupRef = useRef(null);
  const center: GroupRef = useRef(null);
  const right: GroupRef = useRef(null);

  useLayoutEffect(() => {
    const elements = [bar, left, center, right]
      .map((ref) => ref.current)
      .filter((element) => element !== null);
    if (!bar.current || !center.current || typeof ResizeObserver === 'undefined') return;
    const measure = () => {
      if (!bar.current || !center.current) return;
      const { paddingLeft, paddingRight } = getComputedStyle(bar.current);
      setCentred(
        fitsInMiddle({
          inner: bar.current.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight),
          left: widthOf(left),
          center: widthOf(center),
          right: widthOf(right),
        }),
      );
    };
    measure(); // Before the first picture, or the group would jump.
    const observer = new ResizeObserver(() => flushSync(measure)); // The same holds for each later one.
    for (const element of elements) observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return { isCentred, bar, left, center, right };
}

function widthOf({ current }: GroupRef): number {
  return current?.getBoundingClientRect().width ?? 0;
}
