/*
 * Tests what `findAll` answers when given `since`: the notes changed after that version, along
 * with the ids of all listed notes. Before each test three notes are created and a first answer
 * fills `version` and `ids`, which the tests then compare with later answers.
 */
import Sqlite from 'better-sqlite3';
import { beforeEach, expect, it } from 'vitest';
import { NoteDAO } from '../NoteDAO';
import { useTestDatabase } from '../testDatabase';

const manager = useTestDatabase();
const notes = new NoteDAO(manager);
let version: string;
let ids: readonly number[];

/**
 * The default is read at each call, so a bare `ask()` uses the current `version`. Sent ids are
 * sorted for comparison, listed ones keep their order.
 */
const ask = (since = version) => {
  const { notes: sent, listed } = notes.findAll({ limit: 100, since });
  return { sent: sent.map(({ id }) => id).sort(), ids: listed?.ids ?? [], version: listed?.version ?? '' };
};

beforeEach(() => {
  manager.getDatabase().exec('DELETE FROM notes');
  for (const title of ['a', 'b', 'c']) notes.create({ title });
  ({ version, ids } = ask(''));
});

it('sends every note to who knows none, or knows another run of the program', () => {
  const all = [...ids].sort();
  expect(all).toHaveLength(3);
  expect(ask('').sent).toEqual(all);
  // Changing the first character makes the version one that this run never gave out.
  expect(ask(version.replace(/^./, '_')).sent).toEqual(all);
});

it('sends nothing when nothing has changed', () => {
  expect(ask()).toEqual({ sent: [], ids, version });
});

type Write = (first: number, second: number) => unknown;

// Of three notes, a batch on two sends 2 and lists 3. A deletion sends 0 and lists 2: only the
// missing id tells of it.
it.each<[what: string, write: Write, sent: number, listed: number]>([
  ['an edit', (first) => notes.update(first, { content: 'x' }), 1, 3],
  ['a pin', (first) => notes.togglePin(first), 1, 3],
  ['a batch', (first, second) => notes.batchUpdate([first, second], { category: 'x' }), 2, 3],
  ['a new note', () => notes.create({ title: 'd' }), 1, 4],
  ['a deletion', (first) => notes.softDelete(first), 0, 2],
  ['a purge', (first) => notes.softDelete(first) && notes.hardDelete(first), 0, 2],
  ['a restoration', (first) => notes.softDelete(first) && notes.restore(first), 1, 3],
  ['a write to something else', () => manager.getDatabase().exec('DELETE FROM changes'), 0, 3],
])('after %s it sends what has changed, once', (_what, write, sent, listed) => {
  const [first = 0, second = 0] = ids;
  write(first, second);
  const answer = ask();
  expect(answer.sent).toHaveLength(sent);
  expect(answer.ids).toHaveLength(listed);
  expect(answer.ids).toEqual(notes.findAll({ limit: 100 }).notes.map(({ id }) => id));
  expect(ask(answer.version).sent).toEqual([]);
});

it('sends every note once another process has written', () => {
  // A second connection to the same database file stands in for the other process.
  const other = new Sqlite(manager.getDatabase().name);
  other.exec("UPDATE notes SET content = 'from outside' WHERE title = 'a'");
  other.close();
  expect(ask().sent).toEqual([...ids].sort());
});

it.each(['IGNORE', 'REPLACE', 'ABORT'])(
  'sees a note that is written again and again with OR %s',
  (policy) => {
    const [first = 0] = ids;
    for (const content of ['x', 'y']) {
      manager
        .getDatabase()
        .prepare(`UPDATE OR ${policy} notes SET content = ? WHERE id = ?`)
        .run(content, first);
      const answer = ask();
      expect(answer.sent).toEqual([first]);
      // Moving on to the new version makes the second round prove that the second write is noticed
      // by itself.
      version = answer.version;
    }
  },
);
