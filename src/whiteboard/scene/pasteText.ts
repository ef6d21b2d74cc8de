import type { Point } from '../../utils/diagrams/elements/types';

/** Leaves a text to the component, which also takes it for shapes. */
export function pasteText(text: string, place: Point): void {
  aimAt(place);
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  document.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
}

/** The component pastes where it has last seen the pointer, and nothing while that is elsewhere. */
export function aimAt({ x, y }: Point): void {
  document.dispatchEvent(new PointerEvent('pointermove', { clientX: x, clientY: y }));
}
