import { useStore } from '../../store/useStore';
import { useWindowStore } from '../layout/useWindowStore';

type PanelName = 'aiCommandCenter' | 'noteNavigator' | 'commandPalette';

interface Panel {
  /** For one that the user can switch off. */
  readonly isOff?: () => boolean;
  readonly toggle: () => void;
}

/** The floating panels that a key or a menu entry opens and closes. The order is that in which their keys are tried. */
export const PANELS: Readonly<Record<PanelName, Panel>> = {
  aiCommandCenter: {
    isOff: () => !useStore.getState().aiCommandCenterEnabled,
    toggle: () => {
      const { aiCommandCenterOpen, setAiCommandCenterOpen } = useStore.getState();
      setAiCommandCenterOpen(!aiCommandCenterOpen);
    },
  },
  noteNavigator: {
    toggle: () => {
      const { noteNavigatorOpen, setNoteNavigatorOpen } = useStore.getState();
      setNoteNavigatorOpen(!noteNavigatorOpen);
    },
  },
  commandPalette: {
    toggle: () => useWindowStore.setState(({ isPaletteOpen }) => ({ isPaletteOpen: !isPaletteOpen })),
  },
};

export function togglePanel(name: PanelName): void {
  if (!PANELS[name].isOff?.()) PANELS[name].toggle();
}

export function openPalette(): void {
  useWindowStore.setState({ isPaletteOpen: true });
}
