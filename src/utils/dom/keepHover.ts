const MOVES = ['mouseout', 'mouseover'] as const;

/**
 * For as long as something lies over the whole page: what the pointer rests on isn't told that it has left, so its tooltip
 * stays. Ends with the answered function.
 */
export function keepHover(): () => void {
  let rested: Node | undefined;
  let isCovered = true;
  const follow = (event: MouseEvent) => {
    const isLeaving = event.type === 'mouseout';
    const next = (isLeaving ? event.relatedTarget : event.target) as Node | null;
    if (isPage(next)) {
      if (!isCovered || !isLeaving) return;
      event.stopImmediatePropagation();
      rested ??= event.target as Node;
      return;
    }
    // The pointer is on something again, or has left the window.
    const left = rested;
    rested = undefined;
    if (!isCovered) for (const move of MOVES) window.removeEventListener(move, follow, true);
    if (left?.contains(next)) return;
    left?.dispatchEvent(new MouseEvent('mouseout', { bubbles: true, relatedTarget: next }));
  };
  for (const move of MOVES) window.addEventListener(move, follow, true);
  return () => {
    isCovered = false;
  };
}

function isPage(target: EventTarget | null): boolean {
  return target === document.body || target === document.documentElement;
}
