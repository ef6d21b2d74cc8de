import { ForeignChanges } from '../../dao/ForeignChanges';
import type { ServiceTable } from '../../services/serviceTable';

const INTERVAL_MS = 2000;

/** Announces the notes and todos that another process has made or changed, as if it had been done here. */
export function followOtherProcesses(services: ServiceTable): void {
  const changes = new ForeignChanges(services.dbManager);
  const look = () => {
    // A restore closes the database some time before the program starts anew.
    if (!services.dbManager?.getInfo()) return clearInterval(timer);
    for (const change of changes.read()) {
      if (change.entity_type === 'note') announceNote(change.entity_id, Boolean(change.isNew), services);
      else announceTodo(change.entity_id, Boolean(change.isNew), services);
    }
  };
  const timer = setInterval(look, INTERVAL_MS);
  timer.unref();
}

function announceNote(syncId: string, isNew: boolean, { noteDAO, noteService }: ServiceTable): void {
  const note = noteDAO?.findBySyncId(syncId);
  if (note) noteService?.emit(isNew ? 'note-created' : 'note-updated', note);
}

function announceTodo(syncId: string, isNew: boolean, { todoDAO, todoService }: ServiceTable): void {
  const todo = todoDAO?.findBySyncId(syncId);
  if (todo) todoService?.emit(isNew ? 'todo-created' : 'todo-updated', todo);
}
