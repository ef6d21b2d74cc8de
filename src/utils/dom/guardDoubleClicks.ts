import { toOtherWindows } from '../toOtherWindows';
import { findLayer } from './findFocusTrap';

/** What acts as a whole when it is pressed, and not a link in a text that is being written. */
const CONTROLS = `:is(a, button, summary, label, input, select, .MuiChip-root, [role="button"], [role="tab"], [role="switch"],
  [role="listitem"], [role="option"], [role="gridcell"], [role^="menuitem"]):not(:read-write)`;

interface Press {
  readonly target: Element;
  readonly layer: Element | null;
  readonly control: Element | null;
  /** In which one writes. */
  readonly text: Element | null;
}

/** On the screen. Only the time of day is the same in all windows once the computer has slept. */
interface PressPlace {
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

/** Two presses that are so near make a double click, although the second is counted as the first of its window. */
const SECOND_HALF = { ms: 500, pixels: 4 };

/**
 * The rule of every window: the second half of a double click goes only to what the first half has pressed. By then the next row
 * of a list may lie under the pointer, whose button would do the same to that, or a dialog that the first half has opened, where
 * it would take the keyboard from the field, or fall beside and close it. It may also fall into another window, because the first
 * half has brought that forward or has closed its own. `keepKeyboard` comes first, and hears each press.
 */
export function guardDoubleClicks(): void {
  let first: Press | undefined;
  let isPassedOver = false;
  let elsewhere: PressPlace | undefined;
  const otherWindows = toOtherWindows<PressPlace>('zezar:presses', (press) => {
    elsewhere = press;
  });
  otherWindows();
  const pressed = (event: MouseEvent) => {
    const { target, detail } = event;
    if (!(target instanceof Element)) return;
    const present = {
      target,
      layer: findLayer(target),
      control: target.closest(CONTROLS),
      text: target.closest('[contenteditable="true"]'),
    };
    if (detail < 2) {
      const place = { x: event.screenX, y: event.screenY, time: Date.now() };
      isPassedOver = elsewhere !== undefined && isSecondHalf(elsewhere, place);
      first = present;
      otherWindows().postMessage(place);
    } else isPassedOver = first !== undefined && !isSame(first, present, event);
    elsewhere = undefined;
    if (isPassedOver) passOver(event);
    // Where a place in the page has opened, the button would take the keyboard back.
    else if (detail > 1 && target.closest('button')) event.preventDefault();
  };
  const clicked = (event: MouseEvent) => {
    if (isPassedOver && event.detail > 0) passOver(event); // none counts for a key
  };
  window.addEventListener('mousedown', pressed, true);
  for (const half of ['click', 'dblclick'] as const) window.addEventListener(half, clicked, true);
}

function isSecondHalf(first: PressPlace, second: PressPlace): boolean {
  const distance = Math.max(Math.abs(second.x - first.x), Math.abs(second.y - first.y));
  return distance <= SECOND_HALF.pixels && second.time - first.time <= SECOND_HALF.ms;
}

function isSame(first: Press, second: Press, { clientX, clientY }: MouseEvent): boolean {
  if (first.layer !== second.layer || first.control !== second.control) return false;
  if (first.control) return true;
  // What the first half has selected may lie under its handles by now.
  const { left, right, top, bottom } = first.target.getBoundingClientRect();
  const isThere = clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
  if (first.target.isConnected && isThere) return true;
  // A text that is being written draws its words anew. A link in it may have led to another text.
  return second.target.matches(':read-write') && (first.text === null || first.text === second.text);
}

export function passOver(event: MouseEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
