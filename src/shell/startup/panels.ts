import { useStore } from '../../store/useStore';
import { useWindowStore } from '../layout/useWindowStore';
import { slots } from '../slots';

interface Panel {
  readonly isOffered: () => boolean;
  readonly toggle: () => void;
}

/** The floating panels that a key or a menu entry opens and closes. The order is that in which their keys are tried. */
export const PANELS = {
  aiCommandCenter: {
    isOffered: () => slots.AiCommandCenter !== undefined && useStore.getState().aiCommandCenterEnabled,
    toggle: () => {
      const { aiCommandCenterOpen, setAiCommandCenterOpen } = useStore.getState();
      setAiCommandCenterOpen(!aiCommandCenterOpen);
    },
  },
  noteNavigator: {
    isOffered: () => slots.NoteNavigator !== undefined,
    toggle: () => {
      const { noteNavigatorOpen, setNoteNavigatorOpen } = useStore.getState();
      setNoteNavigatorOpen(!noteNavigatorOpen);
    },
  },
  commandPalette: {
    isOffered: () => slots.CommandPalette !== undefined,
    toggle: () => useWindowStore.setState(({ isPaletteOpen }) => ({ isPaletteOpen: !isPaletteOpen })),
  },
} as const satisfies Record<string, Panel>;

export type PanelName = keyof typeof PANELS;

export function togglePanel(name: PanelName): void {
  if (PANELS[name].isOffered()) PANELS[name].toggle();
}

export function openPalette(): void {
  if (PANELS.commandPalette.isOffered()) useWindowStore.setState({ isPaletteOpen: true });
}
