import { findLayer } from './findFocusTrap';
import { passOver } from './guardDoubleClicks';

/** So far the mouse moves when a hand comes back to it from the keys. */
const REST_PX = 12;

interface Press extends Pick<MouseEvent, 'clientX' | 'clientY'> {
  /** None when the field itself was pressed, which still has the keyboard. */
  readonly button: HTMLElement | null;
}

/**
 * The `ref` of a field that adds to the list above it. Each new row moves the field on and comes to lie under the pointer. If that
 * has rested while the user typed, its next press is meant for the field, or the button in it, like the one before.
 */
export function pressAgain(entry: HTMLElement | null): (() => void) | undefined {
  if (!entry) return undefined;
  const ending = new AbortController();
  let last: Press | undefined;
  let hasTyped = false;
  let isMeant = false;
  const forget = () => {
    last = undefined;
    isMeant = false;
  };
  const isBeside = ({ target }: Event) =>
    target instanceof Element && !entry.contains(target) && findLayer(target) === findLayer(entry);
  const press = (event: MouseEvent) => {
    // The second half of a double click goes the way of the first, unless that had nothing to press.
    if (event.detail < 2 || !last?.button) {
      isMeant = last !== undefined && hasTyped && event.button === 0 && isBeside(event);
      hasTyped = false;
      if (!isMeant) forget();
    }
    if (isMeant) passOver(event);
  };
  const click = (event: MouseEvent) => {
    // None counts for a key.
    if (!isMeant || event.detail === 0 || !isBeside(event)) return;
    passOver(event);
    if (event.detail < 2) last?.button?.click();
  };
  const remember = ({ target, clientX, clientY }: MouseEvent) => {
    if (target instanceof Element) last = { button: target.closest('button'), clientX, clientY };
  };
  const move = ({ clientX, clientY }: MouseEvent) => {
    if (last && Math.hypot(clientX - last.clientX, clientY - last.clientY) > REST_PX) forget();
  };
  const type = () => {
    hasTyped = true;
  };
  const options = { capture: true, signal: ending.signal };
  window.addEventListener('mousedown', press, options);
  for (const half of ['click', 'dblclick'] as const) window.addEventListener(half, click, options);
  window.addEventListener('mousemove', move, options);
  window.addEventListener('wheel', forget, { ...options, passive: true });
  entry.addEventListener('mousedown', remember, options);
  entry.addEventListener('input', type, options);
  return () => ending.abort();
}
