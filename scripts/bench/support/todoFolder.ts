import path from 'node:path';
import { addDays } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { TodoDAO } from '../../../core/dao/TodoDAO';
import { makeNoteFolder } from './noteFolder';

/** A user-data folder with so many open todos, in all quadrants and due over four years around today. */
export async function makeTodoFolder(count: number, { notes = 0 } = {}): Promise<string> {
  const folder = await makeNoteFolder(notes, undefined, { hoursApart: 2 });
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const todos = new TodoDAO(manager);
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      // Two bits of the number choose the quadrant: 0 is urgent, 1 both, 2 neither, 3 important.
      // The due days run from 730 days ago to 730 ahead and begin again at number 1461.
      const fields = {
        content: `待办 ${number}：整理会议记录`,
        tags: number % 3 === 0 ? '工作' : '',
        is_important: number % 2 ? 1 : 0,
        is_urgent: number % 4 < 2 ? 1 : 0,
        due_date: localDay(addDays(new Date(), (number % 1461) - 730)),
      } as const;
      todos.create(fields, { skipChangeLog: true });
    }
  })();
  manager.close();
  return folder;
}
