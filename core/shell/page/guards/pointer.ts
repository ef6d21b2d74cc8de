import { refuseDefault } from './refuseDefault';

export function guardPointer(): void {
  // The pages draw their own.
  addEventListener('contextmenu', refuseDefault, true);
  // With Control the wheel zooms, for good: the keys that undo it are refused.
  const refuseZoom = (event: WheelEvent) => event.ctrlKey && refuseDefault(event);
  addEventListener('wheel', refuseZoom, { capture: true, passive: false });
}
