/*
 * Listens on the window for the event that announces a note changed by a plugin, digs the note out
 * of the event's detail and hands it to the store's list. Events of another shape are dropped
 * silently.
 */
import { isRecord } from '../../../common/isRecord';
import type { NoteRecord } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';

const EVENT = 'plugin-note-updated';

/** A plugin has changed a note by itself. Answers how to end it. */
export function followPluginUpdates(): () => void {
  const hear = (event: Event) => {
    const note = event instanceof CustomEvent ? readNote(event.detail) : undefined;
    if (!note) return;
    debugLogger.log('[App] 检测到插件更新笔记，局部更新:', note.id);
    useStore.getState().updateNoteInList(note);
  };
  window.addEventListener(EVENT, hear);
  return () => window.removeEventListener(EVENT, hear);
}

/**
 * The id must be there, since it tells which note is meant; other fields may be missing.
 */
type NoteChange = Partial<NoteRecord> & Pick<NoteRecord, 'id'>;

function readNote(detail: unknown): NoteChange | undefined {
  // An empty or zero noteId drops the event, too. The id that counts later is the one in
  // result.data.
  if (!isRecord(detail) || !detail.noteId || !isRecord(detail.result)) return undefined;
  const { data } = detail.result;
  return isNoteChange(data) ? data : undefined;
}

function isNoteChange(data: unknown): data is NoteChange {
  return isRecord(data) && typeof data.id === 'number';
}
