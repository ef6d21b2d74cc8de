import { getKeyName } from './browserKeys';
import { refuseDefault } from './refuseDefault';

/**
 * Outside a text the key for "select all" would select the whole interface. Where the user last clicked into a text that can
 * only be read, it selects that.
 */
export function guardSelectAll(): void {
  const isMac = navigator.platform.startsWith('Mac');
  const pressed = (event: KeyboardEvent) => {
    const isCommand = (isMac ? event.metaKey : event.ctrlKey) && !event.shiftKey && !event.altKey;
    if (!isCommand || getKeyName(event) !== 'a' || isTextField(event.target)) return;
    refuseDefault(event);
    const text = findReadableText(getSelection()?.anchorNode);
    if (text) getSelection()?.selectAllChildren(text);
  };
  addEventListener('keydown', pressed, true);
}

function isTextField(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement && target.selectionStart !== null) return true; // It may be read-only.
  return target instanceof Element && target.matches('textarea, :read-write');
}

/** The largest part of the page around the place whose text is there to be selected. */
function findReadableText(place: Node | null | undefined): Element | undefined {
  let found: Element | undefined;
  for (let element = place?.parentElement; element; element = element.parentElement) {
    if (getComputedStyle(element).userSelect === 'text') found = element;
  }
  return found;
}
