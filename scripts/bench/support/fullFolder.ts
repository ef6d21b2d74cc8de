/*
 * Builds a large user-data folder through the program's own services, without starting the
 * program. The database is filled first and then uploaded to a local WebDAV server, so that the
 * later start finds sync switched on and its first upload done. One manager is passed through all
 * the steps and closed at the end.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { TodoDAO } from '../../../core/dao/TodoDAO';
import { NoteService } from '../../../core/services/notes/NoteService';
import { SyncEngine } from '../../../core/services/sync/SyncEngine';
import { TodoService } from '../../../core/services/todos/TodoService';
import { WidgetService } from '../../../core/services/widgets/WidgetService';
import { createRecordingShell } from '../../../core/shell/recording/RecordingShell';
import { startWebDavServer } from '../../../tests/support/peers/webdavServer';
import { inProject } from '../../paths.mjs';
import { makeTodoFolder } from './todoFolder';

/**
 * These two titles are also how the tour of all screens finds its notes in the list.
 */
export const RICH_NOTE = '周报';
export const WHITEBOARD = '草图';

const RICH_TEXT =
  '## 本周\n\n- [ ] 整理\n\n$x^2$\n\n```js\nlet a = 1;\n```\n\n| a | b |\n| - | - |\n| 1 | 2 |\n';
const STORE_WIDGETS = ['habits', 'ledger', 'flashcards'];

/** The user-data folder of somebody who has written for years: 10,000 notes and todos, 20 widgets, all on a server too. */
export async function makeFullFolder(): Promise<string> {
  // The whiteboard and the rich note below bring the 9998 up to 10,000.
  const folder = await makeTodoFolder(10_000, { notes: 9998 });
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const noteService = new NoteService(manager);
  noteService.noteDAO.create({ title: WHITEBOARD, content: '', note_type: 'whiteboard' });
  noteService.noteDAO.create({ title: RICH_NOTE, content: RICH_TEXT });
  completeDueTodos(new TodoDAO(manager));
  addWidgets(20, folder, manager, noteService);
  await switchSyncOn(folder, manager);
  manager.close();
  return folder;
}

/** Their reminder would stand on the screen. */
export function completeDueTodos(todos: TodoDAO): void {
  todos.batchComplete([...todos.findOverdue(), ...todos.findDueToday()].map(({ id }) => id));
}

function addWidgets(count: number, folder: string, manager: DatabaseManager, noteService: NoteService): void {
  const todoService = new TodoService(new TodoDAO(manager), undefined, createRecordingShell(folder).channels);
  // The widgets are only created here, so messages and notifications can go nowhere.
  const widgets = new WidgetService({ noteService, todoService, broadcast() {}, showNotification() {} });
  for (let number = 0; number < count; number++) {
    // The three files take turns: 20 widgets make seven of habits, seven of ledger and six of
    // flashcards.
    const file = `${STORE_WIDGETS[number % STORE_WIDGETS.length]}.zezar-widget.html`;
    widgets.createWidget({ code: readFileSync(inProject('plugins', 'widgets', file), 'utf8'), pinned: true });
  }
}

/** With the first upload behind it. */
export async function switchSyncOn(userDataPath: string, manager: DatabaseManager): Promise<void> {
  const { baseUrl, username, password } = await startWebDavServer('apache');
  const engine = new SyncEngine({ baseUrl, username, password }, { manager, userDataPath });
  // A failed sync is reported in the result, so it has to be turned into an error here. Otherwise
  // the benchmark would go on with a folder that isn't on the server.
  const { success, errorDetails } = await engine.performSync();
  if (!success) throw new Error(`The first upload failed: ${JSON.stringify(errorDetails)}`);
  const config = { enabled: true, autoSync: true, baseUrl, credentials: { username, password } };
  // Written last, so the folder has sync switched on only once the upload has succeeded.
  writeFileSync(path.join(userDataPath, 'v3-sync-config.json'), JSON.stringify(config));
}
