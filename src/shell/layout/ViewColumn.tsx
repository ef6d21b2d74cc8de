import Box from '@mui/material/Box';
import { type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import { isBoard } from '../../store/main/notes/isBoard';
import { useStore } from '../../store/useStore';
import { heldPicture } from '../../utils/dom/HeldPicture';
import { useOnceReady } from '../../utils/hooks/useOnceReady';
import { prepareTrash, prepareView } from '../views';
import { type ShownView, ShownViewContext } from './shownView';
import { useWindowStore } from './useWindowStore';

/** All that changes with the view. It changes together, and only once the new one can appear whole. */
export function ViewColumn({ children }: { readonly children: ReactNode }) {
  const column = useRef<HTMLElement>(null);
  const view = useStore((state) => state.currentView);
  const isTrashOpen = useStore((state) => state.noteTrashOpen);
  const wanted = useMemo(() => ({ view, isTrashOpen }), [view, isTrashOpen]);
  const shown: ShownView = useOnceReady(wanted, (next) => {
    // Until then the window stands empty, and nothing is gained by waiting.
    if (!useWindowStore.getState().isReady) return undefined;
    const pieces = next.view === 'notes' && next.isTrashOpen ? prepareTrash() : prepareView(next.view);
    const bringsBoard = showsNote(next) && !showsNote(shown) && isBoard(useStore.getState().selectedNoteId);
    if (!bringsBoard) return pieces;
    // It draws itself only where it stands. Blurred glass is right only in a picture that has the window's ground, too.
    return Promise.all([pieces, heldPicture.hold(column.current, document.body)]);
  });
  useLayoutEffect(() => {
    // The editor tells when a note stands.
    if (!showsNote(shown)) heldPicture.release();
  }, [shown]);
  return (
    <ShownViewContext value={shown}>
      <Box ref={column} sx={columnSx}>
        {children}
      </Box>
    </ShownViewContext>
  );
}

function showsNote({ view, isTrashOpen }: ShownView): boolean {
  return view === 'notes' && !isTrashOpen;
}

const columnSx = { flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column' } as const;
