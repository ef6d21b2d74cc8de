import { findBridge } from '../../api/bridge';
import { onSynced } from '../../store/onSynced';
import { useStandaloneStore } from '../../store/useStandaloneStore';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';
import { joinEndings } from '../../utils/joinEndings';
import { findNoteById } from '../../utils/notes/noteLookup';
import { TYPE_CONVERTING_EVENT, type TypeConverting } from '../../utils/whiteboards/typeConverting';
import type { WhiteboardEditing } from './WhiteboardEditing';

/** Tells the editor what happens to its note elsewhere, until the answered function is called. */
export function followNote(editing: WhiteboardEditing, noteId: number): () => void {
  return joinEndings(
    useStore.subscribe((now, before) => followList(editing, noteId, now, before)),
    useStandaloneStore.subscribe((now, before) => followList(editing, noteId, now, before)),
    // A list that shows what a search has found may not hold the note.
    findBridge()?.notes?.onNoteUpdated?.(({ id, content }) => {
      if (id === noteId) void editing.takeOutsideChange(content ?? undefined);
    }),
    onSynced(editing.lookForPictures),
    useStore.subscribe((now, before) => saveOnLeavingView(editing, before.currentView, now.currentView)),
    saveOnLeavingWindow(editing),
    followConversion(editing, noteId),
  );
}

type NoteList = Pick<ReturnType<typeof useStore.getState>, 'notes'>;

function followList(editing: WhiteboardEditing, noteId: number, now: NoteList, before: NoteList): void {
  if (now.notes === before.notes) return;
  const content = findNoteById(now.notes, noteId)?.content;
  const isSame = content !== undefined && content === findNoteById(before.notes, noteId)?.content;
  if (!isSame) void editing.takeOutsideChange(content);
}

function saveOnLeavingView(editing: WhiteboardEditing, from: string, to: string): void {
  if (from !== 'notes' || to === from) return;
  debugLogger.log('[WhiteboardEditor] 切换视图前保存画布，从', from, '切换到', to);
  editing.flush().catch((error) => console.error('[WhiteboardEditor] 切换视图时保存失败:', error));
}

/** The user may go on with the same board in another window, whose save would replace what still waits here. */
function saveOnLeavingWindow(editing: WhiteboardEditing): () => void {
  const save = () => editing.flush().catch(() => undefined); // The save itself tells of its failure.
  window.addEventListener('blur', save);
  return () => window.removeEventListener('blur', save);
}

function followConversion(editing: WhiteboardEditing, noteId: number): () => void {
  const hear = ({ detail }: CustomEvent<TypeConverting>) => {
    if (editing.isViewOnly || String(detail.noteId) !== String(noteId)) return;
    editing.isTypeConverting = detail.active === true;
  };
  window.addEventListener(TYPE_CONVERTING_EVENT, hear);
  return () => window.removeEventListener(TYPE_CONVERTING_EVENT, hear);
}
