/*
 * Measures the target and the card in the DOM and keeps the result of placeCard as state. It
 * starts centred, and measures once the card is mounted.
 */
import { useLayoutEffect, useState } from 'react';
import { windowSize } from '../../utils/dom/windowSize';
import { findTourTarget } from './findTourTarget';
import { type Placement, placeCard } from './placeCard';
import type { TourStep } from './steps';

/** Where the card of a step belongs, also after the window, the target or the card has moved or changed its size. */
export function usePlacement(step: TourStep | undefined, card: HTMLElement | null): Placement {
  const [placement, setPlacement] = useState(() => placeCard(undefined, windowSize()));

  useLayoutEffect(() => {
    if (!card) return;
    const findTarget = () => (step?.target ? findTourTarget(step.target) : null);
    // Scrolls before measuring, so the rectangle is the final one. With 'nearest' a target in full
    // view stays put, so the scroll listener doesn't set off endless scrolling.
    const place = () => {
      const target = findTarget();
      target?.scrollIntoView({ block: 'nearest' });
      setPlacement(placeCard(target?.getBoundingClientRect(), windowSize(), card.offsetHeight));
    };
    place();
    const sizes = new ResizeObserver(place);
    for (const element of [card, findTarget()]) if (element) sizes.observe(element);
    window.addEventListener('resize', place);
    // Scroll events of inner elements don't bubble; capturing catches them.
    window.addEventListener('scroll', place, true);
    return () => {
      sizes.disconnect();
      window.removeEventListener('resize', place);
      window.removeEventListener('scroll', place, true);
    };
  }, [step, card]);

  return placement;
}
