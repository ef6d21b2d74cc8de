import { type ReactNode, useMemo } from 'react';
import { useStore } from '../../store/useStore';
import { useOnceReady } from '../../utils/hooks/useOnceReady';
import { prepareTrash, prepareView } from '../views';
import { ShownViewContext } from './shownView';
import { useWindowStore } from './useWindowStore';

/** All that changes with the view changes together, and only once the new one can appear whole. */
export function ShownViewProvider({ children }: { readonly children: ReactNode }) {
  const currentView = useStore((state) => state.currentView);
  const isOpen = useStore((state) => state.noteTrashOpen);
  const view = useOnceReady(currentView, (wanted) =>
    // Until then the window stands empty, and nothing is gained by waiting.
    useWindowStore.getState().isReady ? prepareView(wanted) : undefined,
  );
  const isTrashOpen = useOnceReady(isOpen, (isWanted) => (isWanted ? prepareTrash() : undefined));
  const shown = useMemo(() => ({ view, isTrashOpen }), [view, isTrashOpen]);
  return <ShownViewContext value={shown}>{children}</ShownViewContext>;
}
