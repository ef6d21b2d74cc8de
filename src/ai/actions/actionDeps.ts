import type { PageNote } from '../../../common/types/notes/note';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { useStore } from '../../store/useStore';
import type { CanvasToolCall } from '../../utils/whiteboards/canvasTools/canvasTool';

/** What a screen lends its cards. The page's store stands in for what is left out. */
export interface ActionDeps
  extends Pick<CanvasToolCall, 'currentNote' | 'createNote' | 'deleteNote' | 'updateNote' | 'loadNotes'> {
  readonly notes?: readonly PageNote[];
}

export function noteOperations(deps: ActionDeps = {}) {
  const store = useStore.getState();
  return {
    createNote: deps.createNote ?? store.createNote,
    deleteNote: deps.deleteNote ?? store.deleteNote,
    updateNote: deps.updateNote ?? store.updateNote,
    loadNotes: deps.loadNotes ?? store.loadNotes,
  };
}

/** From the core where it answers: a screen's own list may hold only what a search has found, or a single note. */
export function readNotes(deps: ActionDeps = {}): Promise<readonly PageNote[]> {
  return readAllNotes().catch(() => deps.notes ?? useStore.getState().notes);
}
