import { useStore } from '../../store/useStore';

/** One that a key or a menu entry opens and closes. */
export interface Panel {
  /** For one that the user can switch off. */
  readonly isOff?: () => boolean;
  readonly isOpen: () => boolean;
  readonly setOpen: (isOpen: boolean) => void;
}

/** The floating panels beside a note, in whatever window it stands. */
export const NOTE_PANELS = {
  aiCommandCenter: {
    isOff: () => !useStore.getState().aiCommandCenterEnabled,
    isOpen: () => useStore.getState().aiCommandCenterOpen,
    setOpen: (isOpen) => useStore.getState().setAiCommandCenterOpen(isOpen),
  },
  noteNavigator: {
    isOpen: () => useStore.getState().noteNavigatorOpen,
    setOpen: (isOpen) => useStore.getState().setNoteNavigatorOpen(isOpen),
  },
} as const satisfies Readonly<Record<string, Panel>>;

export function toggle({ isOpen, setOpen }: Panel): void {
  setOpen(!isOpen());
}
