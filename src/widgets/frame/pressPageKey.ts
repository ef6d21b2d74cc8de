import { findPageAction } from '../../../common/commands';
import type { KeyPress } from '../../../common/pageKeys';
import { isShortcutMatch } from '../../../common/shortcutMatch';
import { useStore } from '../../store/useStore';
import { hideArea, keepForNext } from '../../ui/latePanel/EarlyWords';
import { ENTER } from '../../ui/latePanel/keySigns';
import { typeHomeless } from '../../ui/latePanel/typeInPanel';
import { borrowFocus } from '../../utils/dom/rememberFocus';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';

/** Those that open something in the page. After any other, the user types on in the widget. */
export function listPageKeys(): readonly string[] {
  const { aiCommandCenterEnabled } = useStore.getState();
  return Object.entries(shortcutManager.shortcuts)
    .filter(([id]) => aiCommandCenterEnabled || id !== 'panels.aiCommandCenter')
    .filter(([, { category, action }]) => category === 'panels' || findPageAction(action))
    .map(([, { currentKey }]) => currentKey);
}

/**
 * Lets a key that was pressed in a widget do what it does elsewhere in the page, if it opens something there. What was typed in
 * the widget since then goes there, too.
 */
export async function pressPageKey(press: KeyPress, takeWords: () => Promise<string>): Promise<void> {
  if (!listPageKeys().some((key) => isShortcutMatch(press, key))) return;
  const former = takeWords();
  // Takes the keyboard from the widget, and the letters that come before the place for them opens.
  const area = document.createElement('textarea');
  hideArea(area);
  document.body.append(area);
  const giveFocusBack = borrowFocus(area);
  keepForNext(((await former) + area.value).replaceAll('\n', ENTER));
  // A panel that is open already takes the keyboard without asking for them.
  const typeRest = () => void typeHomeless();
  area.addEventListener('blur', typeRest, { once: true });
  document.body.dispatchEvent(new KeyboardEvent('keydown', { ...press, bubbles: true }));
  setTimeout(() => {
    area.removeEventListener('blur', typeRest);
    if (document.activeElement === area) giveFocusBack();
    area.remove();
  });
}
