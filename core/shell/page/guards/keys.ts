/*
 * Hears keys in the capture phase and sorts them: a wanted key is hidden from the page and
 * reported by its index, while another that the browser would act on loses just that effect. The
 * list starts empty, and each call of the answered function replaces it whole.
 */
import type { Key } from '../../../../common/bridgeMessages';
import { getKeyName, isBrowserKey } from './browserKeys';
import { refuseDefault } from './refuseDefault';

/** Answers the function that names the keys which the page must not see. */
export function guardKeys(heldBack: (index: number, key: Key) => void): (keys: readonly Key[]) => void {
  const isMac = navigator.platform.startsWith('Mac');
  let keys: readonly Key[] = [];
  const down = new Set<string>();

  const pressed = (event: KeyboardEvent) => {
    const index = keys.findIndex((key) => isSameKey(key, event));
    const held = keys[index];
    if (!held) {
      if (isBrowserKey(event, isMac)) refuseDefault(event);
      return;
    }
    hide(event);
    down.add(event.code);
    if (!event.repeat) heldBack(index, held);
  };
  const released = (event: KeyboardEvent) => {
    // A release is hidden only if its press was, even when the list has changed in between.
    if (down.delete(event.code)) hide(event);
  };
  addEventListener('keydown', pressed, true);
  addEventListener('keyup', released, true);

  return (wanted) => {
    keys = wanted;
  };
}

function isSameKey(wanted: Key, { key, code, ctrlKey, shiftKey, altKey, metaKey }: KeyboardEvent): boolean {
  const wantedKey = wanted.key.toLowerCase();
  // With Shift, the 1 key may arrive as '!': a wanted '1' is still found by the code `Digit1`.
  return (
    (wantedKey === getKeyName({ key, code }) || `Digit${wantedKey}` === code) &&
    (wanted.control ?? false) === ctrlKey &&
    (wanted.shift ?? false) === shiftKey &&
    (wanted.alt ?? false) === altKey &&
    (wanted.meta ?? false) === metaKey
  );
}

export function hide(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
