import { findPageAction, type KeyPress } from '../../../common/pageKeys';
import { borrowFocus } from '../../utils/dom/rememberFocus';
import { isShortcutMatch } from '../../utils/shortcuts/keyEvents';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';

/** Lets a key that was pressed in a widget do what it does elsewhere in the page, if it opens something there. */
export function pressPageKey(press: KeyPress): void {
  const isWanted = Object.values(shortcutManager.shortcuts).some(
    ({ category, action, currentKey }) =>
      (category === 'panels' || findPageAction(action)) && isShortcutMatch(press, currentKey),
  );
  if (!isWanted) return;
  // While the page is busy with the key, the widget would still get the next letters.
  const holder = document.createElement('span');
  holder.tabIndex = -1;
  document.body.append(holder);
  const giveFocusBack = borrowFocus(holder);
  document.body.dispatchEvent(new KeyboardEvent('keydown', { ...press, bubbles: true }));
  setTimeout(() => {
    if (document.activeElement === holder) giveFocusBack();
    holder.remove();
  });
}
