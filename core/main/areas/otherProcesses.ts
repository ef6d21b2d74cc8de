import { errorMessage } from '../../../common/errorMessage';
import { ForeignChanges } from '../../dao/ForeignChanges';
import type { ServiceTable } from '../../services/serviceTable';

const INTERVAL_MS = 2000;

/** Announces the notes and todos that another process has made or changed, as if it had been done here. */
export function followOtherProcesses(services: ServiceTable): void {
  const changes = new ForeignChanges(services.dbManager);
  const look = () => {
    // A restore closes the database some time before the program starts anew.
    if (!services.dbManager?.getInfo()) return clearInterval(timer);
    try {
      announce(changes.read(), services);
    } catch (error) {
      // On a damaged file, for one. What still works must go on.
      console.error('[Main] 读取其他进程的修改失败:', errorMessage(error));
    }
  };
  const timer = setInterval(look, INTERVAL_MS);
  timer.unref();
}

function announce(
  changes: ReturnType<ForeignChanges['read']>,
  { noteDAO, noteService, todoDAO, todoService }: ServiceTable,
): void {
  for (const { entity_type, entity_id, isNew } of changes) {
    const note = entity_type === 'note' ? noteDAO?.findBySyncIdIncludeDeleted(entity_id) : undefined;
    if (note?.is_deleted) noteService?.emit('note-deleted', { id: note.id });
    else if (note) noteService?.emit(isNew ? 'note-created' : 'note-updated', note);
    const todo = entity_type === 'todo' && todoDAO?.findBySyncId(entity_id);
    if (!todo) continue;
    todoService?.emit(isNew ? 'todo-created' : 'todo-updated', todo);
    noteService?.linkedTasks.tellOf(todo);
  }
}
