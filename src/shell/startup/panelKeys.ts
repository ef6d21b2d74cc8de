import type { PanelName } from '../../../common/types/widgets/desktopCard';
import { isShortcutMatch } from '../../utils/shortcuts/keyEvents';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { type Panel, toggle } from './notePanels';

/** Lets the user's keys open and close the panels of a window. Answers how to end it. */
export function hearPanelKeys(panels: Readonly<Record<PanelName, Panel>>): () => void {
  let isWanted = true;
  const hearKey = (event: KeyboardEvent) => {
    const pressed = Object.entries(panels).find(
      ([name, panel]) =>
        !panel.isOff?.() &&
        isShortcutMatch(event, shortcutManager.getShortcut(`panels.${name}`)?.currentKey ?? ''),
    );
    if (!pressed) return;
    event.preventDefault();
    toggle(pressed[1]);
  };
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
