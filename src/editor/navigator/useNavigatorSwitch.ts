import { useStore } from '../../store/useStore';
import { findLeftText, isInSight } from '../../utils/dom/leftText';
import { useFindKey } from './search/useFindKey';
import { enterSurface, findContainer, findSurface } from './surface';

export interface NavigatorSwitch {
  readonly isOpen: boolean;
  readonly setOpen: (isOpen: boolean) => void;
}

/** Opens and closes the navigator of the editor's window. Nothing while no Markdown note is shown. */
export function useNavigatorSwitch(showsMarkdown: boolean): NavigatorSwitch | undefined {
  const isOpen = useStore((state) => state.noteNavigatorOpen);
  const setOpen = useStore((state) => state.setNoteNavigatorOpen);
  useFindKey(showsMarkdown, () => {
    // The panel gives the keyboard back. Who has only opened the note, as from the list or its search, means its text.
    const container = findContainer();
    const present = document.activeElement;
    const text = findLeftText(present);
    const isMeant = text !== null && isInSight(text) && (text === present || container.contains(text));
    if (!isMeant) enterSurface(findSurface(container));
    setOpen(true);
  });
  return showsMarkdown ? { isOpen, setOpen } : undefined;
}
