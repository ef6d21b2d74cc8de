import type { KeyPress } from '../../../../common/pageKeys';

const ALONE = /^(f1|f3|f5|f6|f7|f10|f11|f12|browser.+)$/;
/** With Control, on macOS with Command; with Shift or without. */
const WITH_COMMAND = /^([d-hj-lnoprstuw0-9+=_-]|f4|tab|pageup|pagedown)$/;
const WITH_COMMAND_AND_SHIFT = /^([abcim]|delete)$/;
const WITH_ALT = /^(arrowleft|arrowright|home)$/;

/** On macOS, Command hides the program with H and ends the browser with Q; the brackets leave the page. */
const MAC_SYSTEM = /^h$/;
const MAC_WITH_COMMAND = /^[[\]qy]$/;
const MAC_WITH_OPTION = /^[ciju]$/;

/**
 * Whether the browser would act on a key as a browser does: open and close windows and tabs, leave the page, print,
 * save, search, zoom, inspect. Keys for editing text are none of these.
 */
export function isBrowserKey(press: KeyPress, isMac: boolean): boolean {
  const key = getKeyName(press);
  const { ctrlKey, shiftKey, altKey, metaKey } = press;
  if (ALONE.test(key) || (shiftKey && key === 'escape')) return true;

  const isCommand = isMac ? metaKey : ctrlKey;
  if (isCommand && altKey) return isMac && MAC_WITH_OPTION.test(key); // elsewhere it is AltGr, which types characters
  if (!isCommand) return altKey && !isMac && WITH_ALT.test(key);
  if (isMac && MAC_SYSTEM.test(key)) return false;
  return (
    WITH_COMMAND.test(key) ||
    (shiftKey && WITH_COMMAND_AND_SHIFT.test(key)) ||
    (isMac && MAC_WITH_COMMAND.test(key))
  );
}

/** On a keyboard without Latin letters the browser goes by the place of the key. */
export function getKeyName({ key, code }: Pick<KeyPress, 'key' | 'code'>): string {
  const isForeignLetter = key.length === 1 && key > '\x7f' && code.startsWith('Key');
  return (isForeignLetter ? code.slice('Key'.length) : key).toLowerCase();
}
