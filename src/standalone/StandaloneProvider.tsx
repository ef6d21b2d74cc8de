/*
 * Copies the window's type and data into the standalone store, loads its note if it has one, and
 * offers the store's state to the children through a context. Until that first load has settled, a
 * loading text stands in their place. Changes pushed over the bridge go to both the standalone
 * store and the general list of notes, and a returning focus reads the window's own note again.
 */
import Box from '@mui/material/Box';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import type { NoteRecord } from '../../common/types/notes/note';
import { findBridge } from '../api/bridge';
import { settleEarlyWords } from '../editor/note/earlyNoteWords';
import { rereadOnFocus } from '../store/main/notes/rereadOnFocus';
import { StandaloneContext } from '../store/standaloneContext';
import { type StandaloneState, useStandaloneStore } from '../store/useStandaloneStore';
import { useStore } from '../store/useStore';
import { DragAnimationProvider } from '../ui/dragAndDrop/DragAnimationProvider';
import { appearLateSx } from '../ui/styles/appearLateSx';
import { joinEndings } from '../utils/joinEndings';
import { emitAiNotesUpdated } from '../utils/notes/aiNotesUpdated';
import { isWhiteboardNote } from '../utils/whiteboards/whiteboardContent';

type WindowConfig = Pick<StandaloneState, 'windowType' | 'windowData'>;

/** Stands around the content of a secondary window, loads its data and keeps them up to date. */
export function StandaloneProvider({
  windowType,
  windowData,
  children,
}: WindowConfig & { readonly children?: ReactNode }) {
  const state = useStandaloneStore();
  const isLoading = useWindowConfig({ windowType, windowData });
  useMinibarMode({ windowType, windowData });
  // The function returns its own ending, which React calls on unmount.
  useEffect(followNotes, []);
  useEffect(() => {
    // Links and titles lead to any other note.
    if (windowType === 'note') void useStore.getState().loadNotes();
  }, [windowType]);

  // The flags come after the spread, so they win over fields of the same name in the state.
  const value = useMemo(() => ({ ...state, isStandaloneMode: true, isLoading }) as const, [state, isLoading]);
  return (
    <StandaloneContext value={value}>
      <DragAnimationProvider>{isLoading ? <Loading /> : children}</DragAnimationProvider>
    </StandaloneContext>
  );
}

function Loading() {
  return <Box sx={loadingSx}>加载中...</Box>;
}

const loadingSx = {
  display: 'grid',
  placeItems: 'center',
  height: '100vh',
  color: 'text.secondary',
  ...appearLateSx,
} as const;

/** Answers whether the window still waits for its first data. */
function useWindowConfig({ windowType, windowData }: WindowConfig): boolean {
  // True from the first render on, and never set back to true: later data are taken in while the
  // children stay mounted.
  const [isLoading, setIsLoading] = useState(true);
  // Compares windowData by identity. A caller that builds the object anew on each render would
  // configure the window and load the note each time.
  useEffect(() => {
    const configure = async () => {
      // Without a type or data there is nothing to wait for, and the loading still ends below.
      if (!windowType || !windowData) return;
      const { setWindowConfig, loadNote } = useStandaloneStore.getState();
      setWindowConfig(windowType, windowData);
      if (windowType === 'note' && windowData.noteId) {
        const note = await loadNote(windowData.noteId);
        // A note that is missing or is a whiteboard settles with undefined, a text note without
        // content with an empty string. This comes before the loading ends, thus before the
        // children are drawn.
        settleEarlyWords(note === null || isWhiteboardNote(note) ? undefined : (note.content ?? ''));
      }
    };
    void configure().then(() => setIsLoading(false));
  }, [windowType, windowData]);
  return isLoading;
}

function useMinibarMode({ windowType, windowData }: WindowConfig): void {
  const defaultMinibarMode = useStore((state) => state.defaultMinibarMode);
  useEffect(() => {
    if (!windowType || !windowData) return;
    // An explicit false counts as a choice; the default steps in just for null or undefined. It is
    // applied again whenever the default changes.
    useStandaloneStore.getState().setMinibarMode(windowData.minibarMode ?? defaultMinibarMode);
  }, [windowType, windowData, defaultMinibarMode]);
}

/** Takes in what other windows and the assistant change. Answers how to end it. */
function followNotes(): () => void {
  // Without a bridge both subscriptions fall away, and the rereading on focus remains.
  const { notes, ai } = findBridge() ?? {};
  return joinEndings(
    notes?.onNoteUpdated(takeInNote),
    rereadOnFocus(rereadOwnNote),
    ai?.onNotesChanged((changed) => {
      // A note that fails is caught in takeInNote, so the rest are still taken in and the event
      // still names them all.
      changed.forEach(takeInNote);
      emitAiNotesUpdated(changed.map((note) => note.id));
    }),
  );
}

async function rereadOwnNote(): Promise<void> {
  // Read when the focus returns, not when the listener was set, so it is the note selected by
  // then.
  const { selectedNoteId, loadNote } = useStandaloneStore.getState();
  if (selectedNoteId !== null) await loadNote(selectedNoteId);
}

function takeInNote(note: NoteRecord): void {
  try {
    // Both updates share one try: if the first throws, the list isn't touched either.
    useStandaloneStore.getState().applyIncomingNoteUpdate(note);
    useStore.getState().updateNoteInList(note);
  } catch (error) {
    console.error('应用笔记更新失败:', error);
  }
}
