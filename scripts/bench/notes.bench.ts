/*
 * Times saving, listing and searching directly on the note DAO, without a window. Saving is
 * compared between a large and a small database, to show whether its cost grows with the number of
 * notes; listing and searching are compared with bare SQL on the same data. Each comparison fills
 * its own databases through openNotes.
 */
import { ChangeLogDAO } from '../../core/dao/ChangeLogDAO';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { compare } from './support/compare';
import { openEmptyDatabase } from './support/emptyDatabase';

const MANY = 10_000;
const FEW = 100;
const SAVES = 100;

/** About 5 KB, in both languages. */
const CONTENT = 'We discussed the plan for the editor. 会议记录：下周完成设计。\n'.repeat(65);

compare(`Saving a note among ${MANY} with the same tags, against one among ${FEW}`, {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    const [many, few] = [await openNotes(MANY), await openNotes(FEW)];
    return {
      program: { name: `among ${MANY}`, measure: async () => saveOften(many) },
      baseline: { name: `among ${FEW}`, measure: async () => saveOften(few) },
    };
  },
});

compare(`Listing ${MANY} notes with their content`, {
  unit: 'µs',
  rounds: 9,
  prepare: async () => {
    const notes = await openNotes(MANY);
    const bare = notes
      .getDB()
      .prepare('SELECT * FROM notes WHERE is_deleted = 0 ORDER BY is_pinned DESC, updated_at DESC');
    // The limit lies far above the 10,000 notes, so both sides return all of them.
    return {
      program: { name: 'findAll', measure: async () => time(() => notes.findAll({ limit: 100_000 })) },
      baseline: { name: 'bare SQL', measure: async () => time(() => bare.all()) },
    };
  },
});

// Only one title holds this text, as the numbers end at 9999 and none continues 4711 with another
// digit.
compareSearch('a rare text', 'note 4711');
compareSearch('a text in every note', '设计');

function compareSearch(what: string, query: string): void {
  compare(`Searching ${MANY} notes of 5 KB for ${what}`, {
    unit: 'µs',
    rounds: 9,
    prepare: async () => {
      const notes = await openNotes(MANY);
      // A pattern that begins with % can't use an ordinary index, so the baseline reads through
      // the notes.
      const bare = notes.getDB().prepare(
        `SELECT id FROM notes
         WHERE is_deleted = 0 AND (title LIKE @pattern OR content LIKE @pattern OR tags LIKE @pattern)`,
      );
      return {
        program: { name: 'search', measure: async () => time(() => notes.search(query)) },
        baseline: { name: 'bare SQL', measure: async () => time(() => bare.all({ pattern: `%${query}%` })) },
      };
    },
  });
}

/** The time of one save, as the editor does it while somebody types. */
function saveOften(notes: NoteDAO): number {
  // The note is looked up before the clock starts.
  const note = notes.findRecent(1)[0];
  if (!note) throw new Error('There is no note to save');
  return (
    time(() => {
      // The number at the end makes each content differ from the one saved before it, also between
      // rounds, where 0 follows 99.
      for (let save = 0; save < SAVES; save++) {
        notes.update(note.id, { title: note.title, content: `${CONTENT}${save}`, tags: note.tags });
      }
    }) / SAVES
  );
}

/**
 * Milliseconds times 1000 are microseconds. The work must be synchronous, or only its beginning
 * would be timed.
 */
function time(work: () => unknown): number {
  const start = performance.now();
  work();
  return (performance.now() - start) * 1000;
}

async function openNotes(count: number): Promise<NoteDAO> {
  const { manager } = await openEmptyDatabase();

  // The change log is attached for the measured updates; the notes created here skip it.
  const notes = new NoteDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'bench' }));
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      notes.createInTransaction({ title: `note ${number}`, content: CONTENT }, { skipChangeLog: true });
    }
  })();
  // All at once; counted with every single note, the tags would take most of the time here.
  manager.getDatabase().exec("UPDATE notes SET tags = 'tag ' || (id % 50) || ',work'");
  // The statement above goes past the DAO, so the usage of the tags is brought in line afterwards.
  // Among 10,000 notes with consecutive ids, each numbered tag is on 200, among 100 on two, and
  // "work" is on all.
  notes.syncTagUsage();
  return notes;
}
