import { isShortcutMatch } from '../../../common/shortcutMatch';
import type { PanelName } from '../../../common/types/widgets/desktopCard';
import { dropSelection } from '../../utils/dom/dropSelection';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { type Panel, toggle } from './notePanels';

/** Lets the user's keys open and close the panels of a window. Answers how to end it. */
export function hearPanelKeys(panels: Readonly<Record<PanelName, Panel>>): () => void {
  let isWanted = true;
  const hearKey = (event: KeyboardEvent) => {
    const meant = Object.values(panels).filter(({ name }) =>
      isShortcutMatch(event, shortcutManager.getShortcut(`panels.${name}`)?.currentKey ?? ''),
    );
    if (meant.length === 0) return;
    event.preventDefault();
    event.stopPropagation();
    const panel = meant.find(({ isOff }) => !isOff?.());
    if (panel) toggle(panel);
    else dropSelection(); // The user types on for a panel that doesn't come.
  };
  const listenOnceReady = async () => {
    await shortcutManager.initialize();
    // Before the menus, which keep the keys to themselves.
    if (isWanted) document.addEventListener('keydown', hearKey, true);
  };
  void listenOnceReady();
  return () => {
    isWanted = false;
    document.removeEventListener('keydown', hearKey, true);
  };
}
