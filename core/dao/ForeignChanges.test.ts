/*
 * Opens two connections to one database file and checks that a reader of the change log reports
 * what the other connection wrote and leaves out what its own wrote. The order of writes and
 * readings matters, since a reading covers only what came after the one before.
 */
import { expect, it, onTestFinished } from 'vitest';
import { ChangeLogDAO } from './ChangeLogDAO';
import { DatabaseManager } from './DatabaseManager';
import { ForeignChanges } from './ForeignChanges';
import { NoteDAO } from './NoteDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();

const openNotes = (database: DatabaseManager) =>
  new NoteDAO(database, new ChangeLogDAO(database, { getDeviceId: () => 'this-device' }));

it('tells only of what other connections have done to notes since the last reading', async () => {
  const other = new DatabaseManager();
  onTestFinished(() => other.close());
  await other.initialize(manager.getDatabasePath());
  const [own, foreign] = [openNotes(manager), openNotes(other)];
  const old = foreign.create({});
  const changes = new ForeignChanges(manager);
  expect(changes.read()).toEqual([]);

  own.update(old.id, { content: 'own' });
  foreign.update(old.id, { content: 'foreign' });
  const made = foreign.create({});
  foreign.update(made.id, { content: 'and changed' });
  // Sorted by each note's latest entry. The made note has a create and an update, and one entry
  // that is no update is enough for isNew 1.
  const expected = [
    { entity_type: 'note', entity_id: old.sync_id, isNew: 0 },
    { entity_type: 'note', entity_id: made.sync_id, isNew: 1 },
  ];
  expect(changes.read()).toEqual(expected);

  // Links that follow a title leave the note as old as it was, and windows have to show them all the same.
  foreign.updateLinks(old.id, '[[New]]');
  expect(changes.read()).toEqual(expected.slice(0, 1));

  own.update(old.id, { content: 'own' });
  // Any foreign write makes the reader query the log again, which now holds only its own new
  // entry.
  other.getDatabase().exec("INSERT INTO settings (key, value) VALUES ('any', '1')");
  expect(changes.read()).toEqual([]);
});

it('does not take an entry for its own whose id it gave back', async () => {
  const other = new DatabaseManager();
  onTestFinished(() => other.close());
  await other.initialize(manager.getDatabasePath());
  const changes = new ForeignChanges(manager);
  const failing = manager.transaction(() => {
    openNotes(manager).create({});
    throw new Error('rolled back');
  });
  expect(failing).toThrow('rolled back');
  // This entry gets the id that the rollback freed. If that id still counted as the reader's own,
  // the result would be empty.
  openNotes(other).create({});
  expect(changes.read()).toHaveLength(1);
});
