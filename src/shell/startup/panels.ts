import type { CardTarget, PanelName } from '../../../common/types/widgets/desktopCard';
import { EarlyWords } from '../../editor/note/earlyWords';
import { catchEarlyKeys } from '../../ui/latePanel/catchEarlyKeys';
import { useWindowStore } from '../layout/useWindowStore';
import { NOTE_PANELS, type Panel, toggle } from './notePanels';

/** The floating panels of the main window. The order is that in which their keys are tried. */
export const PANELS: Readonly<Record<PanelName, Panel>> = {
  ...NOTE_PANELS,
  commandPalette: {
    isOpen: () => useWindowStore.getState().isPaletteOpen,
    setOpen: (isPaletteOpen) => useWindowStore.setState({ isPaletteOpen }),
  },
};

export function togglePanel(name: PanelName): void {
  if (!PANELS[name].isOff?.()) toggle(PANELS[name]);
}

export function openPalette(): void {
  PANELS.commandPalette.setOpen(true);
}

/** Until this window has the keyboard, the user types for the panel in another one, which offers the words at this place. */
export function openPanelFrom({ name, words: place }: NonNullable<CardTarget['panel']>): void {
  const { setOpen } = PANELS[name];
  // It takes the focus only when it opens.
  setOpen(false);
  const words = new EarlyWords();
  void words.follow(place, { isSure: true });
  words.welcome({
    focus: () => setOpen(true),
    write: (typed) => catchEarlyKeys(() => setOpen(false), typed),
  });
}
