/*
 * Runs the trash commands against the store and reports how they went. Restoring starts at once,
 * while permanent deletion waits for a confirmation. Failures show the store's own error text, or
 * a general one when it has none.
 */
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import {
  confirmAction,
  notifyError,
  notifySuccess,
  notifyWithAction,
  reportResult,
} from '../../ui/notify/notify';
import { trashNoteTitle } from './trashNoteTitle';

type TrashNote = Pick<PageNote, 'id' | 'title' | 'note_type'>;

/**
 * Each action reads the store through getState() when it is called, so this object holds no state
 * and can be shared by every caller.
 */
const ACTIONS = {
  async restore(note: TrashNote): Promise<void> {
    const answer = await useStore.getState().restoreNote(note.id);
    if (answer.success) notifySuccess(`已恢复「${trashNoteTitle(note)}」`);
    else notifyError(answer.error || '恢复失败');
  },

  async restoreAll(notes: readonly TrashNote[]): Promise<void> {
    // The ids are kept for the undo button, which moves exactly these notes back to the trash.
    const ids = notes.map(({ id }) => id);
    const answer = await useStore.getState().batchRestoreNotes(ids);
    if (!answer.success) return notifyError(answer.error || '恢复失败');
    // Outside the trash, the button for a new note stands in the place of this one.
    const takeBack = async () => void reportResult(await useStore.getState().batchDeleteNotes(ids), '撤销');
    notifyWithAction(`已恢复 ${notes.length} 篇笔记`, { label: '撤销', onClick: takeBack });
  },

  async destroy(note: TrashNote): Promise<void> {
    const isConfirmed = await confirmAction({
      title: '永久删除',
      message: `「${trashNoteTitle(note)}」将被彻底删除，无法恢复。`,
      confirmText: '永久删除',
      danger: true,
    });
    if (!isConfirmed) return;
    // Success brings no message here, unlike in the other actions.
    const answer = await useStore.getState().permanentDeleteNote(note.id);
    if (!answer.success) notifyError(answer.error || '删除失败');
  },

  // The count serves only the question. The success message uses answer.count, the number the
  // store reports, which may differ if the trash has changed meanwhile.
  async empty(count: number): Promise<void> {
    const isConfirmed = await confirmAction({
      title: '清空回收站',
      message: `回收站中的 ${count} 篇笔记将被彻底删除，无法恢复。`,
      confirmText: '清空',
      danger: true,
    });
    if (!isConfirmed) return;
    const answer = await useStore.getState().emptyTrash();
    if (answer.success) notifySuccess(`已清空回收站（${answer.count} 篇）`);
    else notifyError(answer.error || '清空失败');
  },
} as const;

/** What can be done with trashed notes, with the questions and messages that belong to it. */
export function useTrashActions(): typeof ACTIONS {
  // The same object comes back on every render, so it can stand in dependency lists without
  // setting off effects.
  return ACTIONS;
}
