import { errorMessage } from '../../../common/errorMessage';
import { getInstance as getSyncService } from '../../services/sync/V3SyncService';
import { RepeatUtils } from '../../utils/repeatUtils';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';

const LOOK_MS = 30_000;

/** Tells windows what todos and their lines in notes have made of each other, and has settled what no write tells of. */
export function followLinkedTasks({ services: { noteService, todoService }, shell }: Core): void {
  if (!noteService) return;
  const { linkedTasks: tasks, noteDAO } = noteService;
  const broadcast = createBroadcast(shell);
  tasks.on('todo-changed', (todo) => todoService?.emit('todo-updated', todo));
  tasks.on('lines-written', (changes, noteIds) => {
    // An editor with unsaved text follows as it follows a link.
    for (const change of changes) broadcast('note:links-renamed', change);
    for (const id of noteIds) {
      const note = noteDAO.findById(id);
      if (note) broadcast('note:updated', note);
    }
  });

  const settle = (isNewDay: boolean) =>
    tasks.settle({ isNewDay }).catch((error) => console.error('[Main] 待办对齐失败:', errorMessage(error)));
  let day = RepeatUtils.todayKey();
  void settle(true);
  let hasNews = false;
  getSyncService().on('localDataChanged', () => {
    hasNews = true;
  });
  getSyncService().on('syncComplete', () => {
    if (hasNews) void settle(false);
    hasNews = false;
  });
  const look = () => {
    const today = RepeatUtils.todayKey();
    if (today !== day) void settle(true);
    day = today;
  };
  setInterval(look, LOOK_MS).unref();
}
