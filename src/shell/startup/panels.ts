import type { CardTarget, PanelName } from '../../../common/types/widgets/desktopCard';
import { useStore } from '../../store/useStore';
import { catchWords, type EarlyWords, keepForNext } from '../../ui/latePanel/EarlyWords';
import { showsNotes } from '../../utils/pageLocation';
import { useWindowStore } from '../layout/useWindowStore';
import { NOTE_PANELS, type Panel, toggle } from './notePanels';

/** The floating panels of the main window. The order is that in which their keys are tried. */
export const PANELS: Readonly<Record<PanelName, Panel>> = {
  ...NOTE_PANELS,
  noteNavigator: {
    ...NOTE_PANELS.noteNavigator,
    isOff: () => !showsNotes(useStore.getState()),
  },
  commandPalette: {
    name: 'commandPalette',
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

export function openPanelFrom({ name, words }: NonNullable<CardTarget['panel']>): Promise<void> {
  const { setOpen } = PANELS[name];
  // It takes the words only when it opens.
  setOpen(false);
  return openFrom(words, () => setOpen(true));
}

/**
 * For a panel or a dialog. Until this window has the keyboard, the user types for it in another one, which offers the words at
 * this place.
 */
export function openFrom(place: string, open: () => void): Promise<void> {
  const bring = async (words: EarlyWords) => {
    keepForNext(await words.take());
    open();
  };
  return catchWords(bring, { place, isOffered: true });
}
