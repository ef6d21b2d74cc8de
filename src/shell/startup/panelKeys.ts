import { isShortcutMatch } from '../../utils/shortcuts/keyEvents';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { PANELS } from './panels';

/** Answers how to end it. */
export function openPanelsByKey(): () => void {
  let isWanted = true;
  const listenOnceReady = async () => {
    await shortcutManager.initialize();
    if (isWanted) window.addEventListener('keydown', hearKey);
  };
  void listenOnceReady();
  return () => {
    isWanted = false;
    window.removeEventListener('keydown', hearKey);
  };
}

function hearKey(event: KeyboardEvent): void {
  const pressed = Object.entries(PANELS).find(
    ([name, panel]) =>
      !panel.isOff?.() &&
      isShortcutMatch(event, shortcutManager.getShortcut(`panels.${name}`)?.currentKey ?? ''),
  );
  if (!pressed) return;
  event.preventDefault();
  pressed[1].toggle();
}
