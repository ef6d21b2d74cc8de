/*
 * Measures calls of the widget service in this process, without a window: reading a record of a
 * widget with much code against one with little, and reading 20 instances after a note has changed
 * against one plain SQL search. openWidgets gives each preparation its own database and a service
 * whose broadcasts and notifications do nothing. Widgets, records and notes are created
 * beforehand, off the clock.
 */
import type { DatabaseManager } from '../../core/dao/DatabaseManager';
import { TodoDAO } from '../../core/dao/TodoDAO';
import { NoteService } from '../../core/services/notes/NoteService';
import { TodoService } from '../../core/services/todos/TodoService';
import { WidgetService } from '../../core/services/widgets/WidgetService';
import { createRecordingShell } from '../../core/shell/recording/RecordingShell';
import { compare } from './support/compare';
import { openEmptyDatabase } from './support/emptyDatabase';
import { clockTime } from './support/timeWork';

const NOTES = 10_000;
const INSTANCES = 20;
const CALLS = 500;
const CONTENT = 'We discussed the plan for the editor. 会议记录：下周完成设计。\n'.repeat(65);

compare(`${CALLS} times data.get of a 2 MB widget, against a 2 KB one`, {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    const { widgets } = await openWidgets();
    // Creates the widget and its one record at once and answers the measurement alone. Both sides
    // read the same record, so just the length of the code differs.
    const callOften = (length: number) => {
      const { id } = widgets.createWidget({ code: 'x'.repeat(length) }).instance;
      widgets.addRecordsFromAI(id, 'rows', [{ _id: 'a', text: 'hello' }]);
      return () =>
        clockTime(async () => {
          for (let call = 0; call < CALLS; call++)
            await widgets.handleRpc(id, 'data.get', { collection: 'rows', id: 'a' });
        });
    };
    return {
      program: { name: '2 MB', measure: callOften(2 * 1024 * 1024) },
      baseline: { name: '2 KB', measure: callOften(2 * 1024) },
    };
  },
});

// The two comparisons differ in the connection that writes: the manager's own, or a second one
// opened beside it.
compareLinks('this process', (manager) => manager.getDatabase());
compareLinks('another process', (manager) => manager.openConnection());

function compareLinks(writer: string, connect: DatabaseOf): void {
  compare(`Reading ${INSTANCES} instances after ${writer} has changed one of ${NOTES} notes`, {
    unit: 'µs',
    rounds: 9,
    prepare: async () => {
      const { widgets, manager, notes } = await openWidgets();
      const { widget } = widgets.createWidget({ code: '<p>hello</p>' });
      const ids = Array.from({ length: INSTANCES }, () => widgets.createInstance(widget.id).id);
      manager.transaction(() => {
        for (let number = 0; number < NOTES; number++) {
          // One note in 100 links to an instance, in turn: note 0 to the first, note 2100 to the
          // second, since 21 % 20 is 1. That makes 100 links, five for each instance.
          const link = number % 100 === 0 ? `[widget](app://widget/${ids[(number / 100) % INSTANCES]})` : '';
          notes.createInTransaction({ content: CONTENT + link }, { skipChangeLog: true });
        }
      })();
      const change = connect(manager).prepare("UPDATE notes SET content = content || '.' WHERE id = 1");
      // The pattern will begin with %, so no ordinary index helps and SQLite has to look through
      // the contents.
      const bare = notes.getDB().prepare('SELECT id FROM notes WHERE is_deleted = 0 AND content LIKE ?');
      const readAll = () => {
        // Adds a character to the note, so there is a real change in each round, made before the
        // clock starts.
        change.run();
        // clockTime awaits the array but not promises inside it, so getInstance has to finish its
        // work before it returns.
        return clockTime(() => ids.map((id) => widgets.getInstance(id)));
      };
      return {
        program: { name: 'getInstance', measure: readAll },
        baseline: {
          name: 'one bare search',
          measure: () => clockTime(() => bare.all(`%app://widget/${ids[0]}%`)),
        },
      };
    },
  });
}

type DatabaseOf = (manager: DatabaseManager) => ReturnType<DatabaseManager['getDatabase']>;

async function openWidgets() {
  const { manager, folder } = await openEmptyDatabase();
  const noteService = new NoteService(manager);
  const widgets = new WidgetService({
    noteService,
    todoService: new TodoService(new TodoDAO(manager), undefined, createRecordingShell(folder).channels),
    broadcast: () => {},
    showNotification: () => {},
  });
  return { widgets, manager, notes: noteService.noteDAO };
}
