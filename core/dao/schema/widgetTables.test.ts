/*
 * Checks on a real database how ensureWidgetSchema takes over widgets and records of older forms.
 * A test writes old rows with plain SQL, calls start() as often as the program would start, and
 * reads the outcome through WidgetDAO. The database is already prepared when a test begins, so the
 * last test first puts the old records table in place of the present one.
 */
import { describe, expect, test } from 'vitest';
import { useTestDatabase } from '../testDatabase';
import { WidgetDAO } from '../WidgetDAO';
import { ensureWidgetSchema } from './widgetTables';

/**
 * The hooks are registered by this call, so it stands at the top level; the manager stays the same
 * while each test gets another database.
 */
const manager = useTestDatabase();
const widgets = new WidgetDAO(manager);

/** What a start does with the widget tables; answers what it logged. */
function start(): string[] {
  // A log call may have several parts; they are joined by a blank, so a test compares whole
  // messages.
  const lines: string[] = [];
  ensureWidgetSchema(manager.getDatabase(), (...parts) => lines.push(parts.join(' ')));
  return lines;
}

/**
 * A deletedAt sets the flag and the time together. The other times are fixed, so tests can expect
 * exact numbers.
 */
function addWidgetNote(note: { syncId: string | null; title?: string; code?: string; deletedAt?: string }) {
  const result = manager
    .getDatabase()
    .prepare(
      `INSERT INTO notes (sync_id, title, content, note_type, created_at, updated_at, is_deleted, deleted_at)
       VALUES (?, ?, ?, 'widget', '2024-03-01 08:00:00', '2024-03-02 08:00:00', ?, ?)`,
    )
    .run(note.syncId, note.title ?? '', note.code ?? '', note.deletedAt ? 1 : 0, note.deletedAt ?? null);
  return result.lastInsertRowid;
}

/**
 * Counts notes in the trash too, so a note that is merely marked as deleted still shows.
 */
function countNotes(): unknown {
  return manager.getDatabase().prepare('SELECT count(*) FROM notes').pluck().get();
}

describe('widgets that older editions kept as notes', () => {
  test('become widgets with an instance and a first version', () => {
    // Has the default type 'markdown' and is the one note that has to be left at the end.
    manager.getDatabase().exec("INSERT INTO notes (sync_id, title) VALUES ('plain', 'A note')");
    addWidgetNote({ syncId: 'timer', title: 'Timer', code: '<b>1</b>' });
    addWidgetNote({ syncId: 'old', title: 'Old', deletedAt: '2024-03-05 08:00:00' });

    expect(start()).toEqual(['已迁移 2 个旧版组件']);

    // Stored texts are read as UTC, and months count from 0 here: '2024-03-01 08:00:00' becomes
    // 1709280000000.
    const times = {
      createdAt: Date.UTC(2024, 2, 1, 8),
      updatedAt: Date.UTC(2024, 2, 2, 8),
      isDeleted: false,
      deletedAt: null,
    };
    const trashed = { ...times, isDeleted: true, deletedAt: Date.UTC(2024, 2, 5, 8) };
    const taken = { source: 'ai', storeId: null, pinned: true };
    expect(widgets.listWidgets({ includeDeleted: true })).toEqual([
      { id: 'timer', name: 'Timer', code: '<b>1</b>', ...taken, ...times },
      { id: 'old', name: 'Old', code: '', ...taken, ...trashed },
    ]);
    // The instance has the id of its widget, which is what lets older records find it.
    expect(widgets.listAllInstances({ includeDeleted: true })).toEqual([
      { id: 'timer', widgetId: 'timer', name: 'Timer', ...times },
      { id: 'old', widgetId: 'old', name: 'Old', ...trashed },
    ]);
    expect(widgets.getVersion('timer', 1)?.code).toBe('<b>1</b>');
    expect(countNotes()).toBe(1);
    expect(start()).toEqual([]);
  });

  test('take the row id and the present time where the note has neither id nor readable times', () => {
    const rowId = addWidgetNote({ syncId: null });
    // Neither an empty text nor a word can be read as a time, so both columns have to fall back to
    // the clock.
    manager.getDatabase().exec("UPDATE notes SET created_at = '', updated_at = 'yesterday'");
    const before = Date.now();
    start();

    const instance = widgets.getInstance(Number(rowId));
    expect(instance).toMatchObject({ id: String(rowId), widgetId: String(rowId), name: '默认' });
    expect(instance?.createdAt).toBeGreaterThanOrEqual(before);
    expect(instance?.updatedAt).toBeGreaterThanOrEqual(before);
  });

  test('that come again through synchronisation change no widget, and their code is kept', () => {
    addWidgetNote({ syncId: 'timer', code: 'first' });
    start();
    widgets.updateWidget('timer', { code: 'mine' });
    widgets.addVersion('timer', 'mine');

    // sync_id is unique, so adding 'timer' again works only because the start before has removed
    // the former note.
    for (const code of ['first', 'from another device', 'from another device']) {
      addWidgetNote({ syncId: 'timer', code });
      start();
    }

    expect(widgets.getWidget('timer')?.code).toBe('mine');
    const codes = widgets
      .listVersions('timer')
      .map(({ version }) => widgets.getVersion('timer', version)?.code);
    // Newest first. Version 1 is 'first' and version 2 is 'mine'. The returning 'first' adds
    // nothing, the unknown code becomes version 3 with 'mine' after it as version 4, and its
    // repetition adds nothing.
    expect(codes).toEqual(['mine', 'from another device', 'mine', 'first']);
    expect(countNotes()).toBe(0);
  });

  test('stay as they are when one of them cannot be converted, and the start goes on', () => {
    addWidgetNote({ syncId: 'good' });
    addWidgetNote({ syncId: 'bad' });
    // Lets the conversion fail at the removal of the second note, when the first may already be
    // through.
    manager.getDatabase().exec(`
      CREATE TRIGGER damage BEFORE DELETE ON notes WHEN old.sync_id = 'bad'
      BEGIN SELECT raise(ABORT, 'database disk image is malformed'); END
    `);

    expect(start()).toEqual(['旧版组件迁移失败: database disk image is malformed']);
    // Both notes are still there and no widget exists, so the work on 'good' was undone along with
    // that on 'bad'.
    expect(countNotes()).toBe(2);
    expect(widgets.listWidgets()).toEqual([]);
  });
});

test('records that belonged to a widget belong to its first instance', () => {
  manager.getDatabase().exec(`
    DROP TABLE IF EXISTS widget_records;
    CREATE TABLE widget_records (
      id TEXT NOT NULL, widget_id TEXT NOT NULL, collection TEXT NOT NULL, fields TEXT NOT NULL DEFAULT '{}',
      sort_key TEXT DEFAULT '', created_at INTEGER NOT NULL, updated_at INTEGER NOT NULL,
      is_deleted INTEGER DEFAULT 0, PRIMARY KEY (widget_id, id)
    );
    CREATE INDEX idx_widget_records_widget ON widget_records (widget_id, collection, is_deleted);
    INSERT INTO widget_records (id, widget_id, collection, fields, created_at, updated_at)
      VALUES ('r', 'timer', 'laps', '{"seconds":5}', 1, 1);
  `);
  addWidgetNote({ syncId: 'timer' });
  start();

  // The old widget_id 'timer' now stands in instance_id, and the instance made from the note has
  // that same id.
  const [instance] = widgets.listInstances('timer');
  expect(widgets.listRecords(instance?.id ?? '', 'laps')).toMatchObject([{ _id: 'r', seconds: 5 }]);
});
