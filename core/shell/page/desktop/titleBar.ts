import type { DesktopSignal } from './signal';

const DOUBLE_CLICK_MS = 400;
/** A hand that clicks twice may tremble. One that drags the window twice goes further. */
const DOUBLE_CLICK_DISTANCE = 4;

/**
 * Styles mark the areas by which a window is dragged: the desktop lets it follow the pointer. A double click there is a
 * wish for the whole screen, or for the window's own size again.
 */
export function watchTitleBar(signal: DesktopSignal, toggleMaximized: () => void): void {
  let last: MouseEvent | undefined;
  const pressed = (event: MouseEvent) => {
    const { button, target } = event;
    if (button !== 0 || !(target instanceof Element) || !isDragArea(target)) return;
    const isDouble = last !== undefined && isSecondClick(last, event);
    last = isDouble ? undefined : event;
    if (isDouble) toggleMaximized();
    else signal({ type: 'drag', x: event.screenX, y: event.screenY });
  };
  addEventListener('mousedown', pressed, true);
}

/** Goes by the place on the screen: in a window that was dragged, the pointer is where it was before. */
function isSecondClick(first: MouseEvent, second: MouseEvent): boolean {
  const distance = Math.hypot(second.screenX - first.screenX, second.screenY - first.screenY);
  return second.timeStamp - first.timeStamp < DOUBLE_CLICK_MS && distance <= DOUBLE_CLICK_DISTANCE;
}

function isDragArea(element: Element): boolean {
  // The system's own frame does all this by itself.
  if (document.documentElement.dataset.frame === 'system') return false;
  // Older browsers don't hand the mark down to what lies within.
  for (let place: Element | null = element; place; place = place.parentElement) {
    const region = getComputedStyle(place).getPropertyValue('app-region');
    if (region !== 'none') return region === 'drag';
  }
  return false;
}
