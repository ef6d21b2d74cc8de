import type { PanelName } from '../../../common/types/widgets/desktopCard';
import { useStore } from '../../store/useStore';
import { callPanel } from '../../ui/floatingPanel/usePanelKeyboard';
import { closePopups } from '../../utils/dom/closePopups';

/** One that a key or a menu entry opens and closes. */
export interface Panel {
  readonly name: PanelName;
  /** For one that the user can switch off, or that belongs to one view. */
  readonly isOff?: () => boolean;
  readonly isOpen: () => boolean;
  readonly setOpen: (isOpen: boolean) => void;
}

/** The floating panels beside a note, in whatever window it stands. */
export const NOTE_PANELS = {
  aiCommandCenter: {
    name: 'aiCommandCenter',
    isOff: () => !useStore.getState().aiCommandCenterEnabled,
    isOpen: () => useStore.getState().aiCommandCenterOpen,
    setOpen: (isOpen) => useStore.getState().setAiCommandCenterOpen(isOpen),
  },
  noteNavigator: {
    name: 'noteNavigator',
    isOpen: () => useStore.getState().noteNavigatorOpen,
    setOpen: (isOpen) => useStore.getState().setNoteNavigatorOpen(isOpen),
  },
} as const satisfies Readonly<Record<string, Panel>>;

/** For a key or a menu entry. A panel that is open without the keyboard gets it; one that has it closes. */
export function toggle({ name, isOpen, setOpen }: Panel): void {
  closePopups(); // They would keep the keyboard.
  if (!callPanel(name)) setOpen(!isOpen());
}
