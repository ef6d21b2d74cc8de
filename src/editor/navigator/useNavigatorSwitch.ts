import { useState } from 'react';
import { useStore } from '../../store/useStore';
import { useFindKey } from './search/useFindKey';

export interface NavigatorSwitch {
  readonly isOpen: boolean;
  readonly setOpen: (isOpen: boolean) => void;
}

/** Opens and closes the navigator of the editor's window. Nothing while no Markdown note is shown. */
export function useNavigatorSwitch(
  isStandalone: boolean,
  showsMarkdown: boolean,
): NavigatorSwitch | undefined {
  const [isOwnOpen, setOwnOpen] = useState(false);
  const isMainOpen = useStore((state) => state.noteNavigatorOpen);
  const setMainOpen = useStore((state) => state.setNoteNavigatorOpen);
  const setOpen = isStandalone ? setOwnOpen : setMainOpen;
  useFindKey(showsMarkdown, () => setOpen(true));
  return showsMarkdown ? { isOpen: isStandalone ? isOwnOpen : isMainOpen, setOpen } : undefined;
}
