import type { DesktopWindow } from '../../shell';

/** Puts a window before the user, also one that is minimised or hidden. */
export function bringForward(window: DesktopWindow): void {
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
}
