/*
 * Checks that a list shows by its pairs of id and revision which notes were written since an
 * earlier list. Each test starts with three new notes and their pairs in `before`, writes
 * something, and lets `findNews` compare the pairs of a new list with the old ones.
 */
import Sqlite from 'better-sqlite3';
import { beforeEach, expect, it } from 'vitest';
import { NoteDAO } from '../NoteDAO';
import { useTestDatabase } from '../testDatabase';

const manager = useTestDatabase();
const notes = new NoteDAO(manager);
/**
 * Asks for no records, only for the pairs.
 */
const list = () => notes.findAll({ limit: 100, records: 0 }).listed ?? [];
let before: ReturnType<typeof list>;

beforeEach(() => {
  // Whatever the test database came with must go, as the tests count on exactly three notes.
  manager.getDatabase().exec('DELETE FROM notes');
  for (const title of ['a', 'b', 'c']) notes.create({ title });
  before = list();
});

/** Those whose record an earlier list doesn't know. */
const findNews = () =>
  list()
    .filter(([id, revision]) => !before.some((known) => known[0] === id && known[1] === revision))
    .map(([id]) => id);

it('sends only as many records as were wanted', () => {
  const { notes: sent, listed = [], pagination } = notes.findAll({ limit: 100, records: 2 });
  expect(sent.map(({ id }) => id)).toEqual(listed.slice(0, 2).map(([id]) => id));
  expect([listed.length, pagination.total]).toEqual([3, 3]);
  // Reading alone must not change a revision.
  expect(findNews()).toEqual([]);
});

type Write = (first: number, second: number) => unknown;

function writeFromOutside(): void {
  // A second connection to the same file stands in for another process.
  const other = new Sqlite(manager.getDatabase().name);
  other.exec("UPDATE notes SET content = 'from outside' WHERE title = 'a'");
  other.close();
}

// `changed` counts the pairs that are new, `listed` all that remain. A deleted note leaves the
// list without a new pair, hence 0 and 2.
it.each<[what: string, write: Write, changed: number, listed: number]>([
  ['an edit', (first) => notes.update(first, { content: 'x' }), 1, 3],
  ['a pin', (first) => notes.togglePin(first), 1, 3],
  ['a batch', (first, second) => notes.batchUpdate([first, second], { category: 'x' }), 2, 3],
  ['a new note', () => notes.create({ title: 'd' }), 1, 4],
  ['a deletion', (first) => notes.softDelete(first), 0, 2],
  ['a purge', (first) => notes.softDelete(first) && notes.hardDelete(first), 0, 2],
  ['a restoration', (first) => notes.softDelete(first) && notes.restore(first), 1, 3],
  ['a write to something else', () => manager.getDatabase().exec('DELETE FROM changes'), 0, 3],
  ['a write of another process', writeFromOutside, 1, 3],
])('after %s it shows what has changed', (_what, write, changed, listed) => {
  const [[first] = [0], [second] = [0]] = before;
  write(first, second);
  expect(findNews()).toHaveLength(changed);
  expect(list()).toHaveLength(listed);
  expect(list().map(([id]) => id)).toEqual(notes.findAll({ limit: 100 }).notes.map(({ id }) => id));
});

it.each(['IGNORE', 'REPLACE', 'ABORT'])(
  'sees a note that is written again and again with OR %s',
  (policy) => {
    const [[first] = [0]] = before;
    // The second round writes a note that was already written once. In SQLite the policy of a
    // statement also overrides the conflict handling inside the triggers it fires.
    for (const content of ['x', 'y']) {
      const update = manager.getDatabase().prepare(`UPDATE OR ${policy} notes SET content = ? WHERE id = ?`);
      update.run(content, first);
      expect(findNews()).toEqual([first]);
      // Moves the baseline, so that the next round must show a revision of its own.
      before = list();
    }
  },
);
