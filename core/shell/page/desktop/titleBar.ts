import type { DesktopSignal } from './signal';

/** Styles mark the areas by which a window is dragged; the desktop lets the window follow the pointer. */
export function reportDragging(signal: DesktopSignal): void {
  const pressed = ({ button, target }: MouseEvent) => {
    if (button === 0 && target instanceof Element && isDragArea(target)) signal('drag');
  };
  addEventListener('mousedown', pressed, true);
}

function isDragArea(element: Element): boolean {
  return getComputedStyle(element).getPropertyValue('app-region') === 'drag';
}
