import { lazy, Suspense, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { NoteRecord } from '../../../common/types/notes/note';
import { toPageNote } from '../../store/main/notes/noteList';
import { notifyError } from '../../ui/notify/notify';
import type { NoteEditing } from '../note/NoteEditing';

const VersionHistoryDialog = lazy(() => import('./VersionHistoryDialog'));

/** The history of the note that is shown: how to open it, and its dialog while it is open. */
export function useVersionHistory(editing: NoteEditing, noteId: number | null) {
  const [openId, setOpenId] = useState<number | null>(null);
  if (openId !== null && openId !== noteId) setOpenId(null);

  const open = async () => {
    try {
      // A restore keeps what is stored as a version, so all that was typed has to be stored.
      await editing.saveByHand();
      setOpenId(noteId);
    } catch (error) {
      notifyError(errorMessage(error) || '请先保存当前内容');
    }
  };
  const takeIn = async (restored: NoteRecord) => {
    if (editing.store.getState().noteId === restored.id) editing.reset(toPageNote(restored));
    await editing.notes.reloadNote?.(restored.id);
  };

  const dialog = openId !== null && (
    <Suspense>
      <VersionHistoryDialog noteId={openId} onClose={() => setOpenId(null)} onRestored={takeIn} />
    </Suspense>
  );
  return { open, dialog };
}
