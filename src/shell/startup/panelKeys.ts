import type { PanelName } from '../../../common/types/widgets/desktopCard';
import { dropSelection } from '../../utils/dom/dropSelection';
import { isShortcutMatch } from '../../utils/shortcuts/keyEvents';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { type Panel, toggle } from './notePanels';

/** Lets the user's keys open and close the panels of a window. Answers how to end it. */
export function hearPanelKeys(panels: Readonly<Record<PanelName, Panel>>): () => void {
  let isWanted = true;
  const hearKey = (event: KeyboardEvent) => {
    const meant = Object.entries(panels)
      .filter(([name]) =>
        isShortcutMatch(event, shortcutManager.getShortcut(`panels.${name}`)?.currentKey ?? ''),
      )
      .map(([, panel]) => panel);
    if (meant.length === 0) return;
    event.preventDefault();
    const panel = meant.find(({ isOff }) => !isOff?.());
    if (panel) toggle(panel);
    else dropSelection(); // The user types on for a panel that doesn't come.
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
