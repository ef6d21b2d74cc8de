/**
 * Climbs from the parent, so the element itself is never the answer. Ancestors whose content fits
 * are passed over.
 */
export function findScrollParent(element: Element): Element | undefined {
  for (let outer = element.parentElement; outer; outer = outer.parentElement) {
    const scrolls = ['auto', 'scroll'].includes(getComputedStyle(outer).overflowY);
    if (scrolls && outer.scrollHeight > outer.clientHeight) return outer;
  }
  return undefined;
}
