import { useStore } from '../../store/useStore';
import { useFindKey } from './search/useFindKey';

export interface NavigatorSwitch {
  readonly isOpen: boolean;
  readonly setOpen: (isOpen: boolean) => void;
}

/** Opens and closes the navigator of the editor's window. Nothing while no Markdown note is shown. */
export function useNavigatorSwitch(showsMarkdown: boolean): NavigatorSwitch | undefined {
  const isOpen = useStore((state) => state.noteNavigatorOpen);
  const setOpen = useStore((state) => state.setNoteNavigatorOpen);
  useFindKey(showsMarkdown, () => setOpen(true));
  return showsMarkdown ? { isOpen, setOpen } : undefined;
}
