/**
 * For as long as something lies over the whole page: what the pointer rests on isn't told that it has left, so its tooltip
 * stays. Ends with the answered function.
 */
export function keepHover(): () => void {
  let rested: Node | undefined;
  const keep = (event: MouseEvent) => {
    if (!isPage(event.relatedTarget)) return;
    event.stopImmediatePropagation();
    rested ??= event.target as Node;
  };
  const catchUp = ({ target }: MouseEvent) => {
    if (isPage(target)) return;
    window.removeEventListener('mouseover', catchUp, true);
    if (rested?.contains(target as Node)) return;
    rested?.dispatchEvent(new MouseEvent('mouseout', { bubbles: true, relatedTarget: target }));
  };
  window.addEventListener('mouseout', keep, true);
  return () => {
    window.removeEventListener('mouseout', keep, true);
    window.addEventListener('mouseover', catchUp, true);
  };
}

function isPage(target: EventTarget | null): boolean {
  return target === document.body || target === document.documentElement;
}
