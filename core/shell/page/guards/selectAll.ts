import { getKeyName } from './browserKeys';
import { isTextField } from './isTextField';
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

/**
 * The largest part of the page around the place whose text is there to be selected. A text that can be changed keeps its caret
 * when it loses the keyboard: selected whole, it would get that back, and the next key would replace all of it.
 */
function findReadableText(place: Node | null | undefined): Element | undefined {
  let found: Element | undefined;
  let element = place?.parentElement;
  if (isTextField(element)) return undefined;
  for (; element; element = element.parentElement) {
    if (getComputedStyle(element).userSelect === 'text') found = element;
  }
  return found;
}
