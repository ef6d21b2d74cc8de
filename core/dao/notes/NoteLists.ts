import { findWholeOrWords, searchWords } from '../../../common/searchWords';
import type {
  NoteList,
  NoteListOptions,
  NoteMatch,
  NoteRecord,
  NoteSearchOptions,
  NoteStats,
} from '../../../common/types/notes/note';
import { type PageOptions, toPagination } from '../pages';
import { StoredTables } from '../StoredTables';
import { findHolding, type Holding, toSearchFilter } from './findHolding';
import { type Filter, toFilter, toIdQuery } from './listQuery';

type NoteCounts = Omit<NoteStats, 'categoryStats'>;
type CategoryCount = NoteStats['categoryStats'][number];

export interface NoteOrigin extends Pick<NoteRecord, 'id' | 'title' | 'created_at'> {
  /** From which it was imported. */
  readonly file: string | null;
}

type Found = Pick<NoteMatch, 'id' | 'relevance'>;

/** What doesn't say otherwise lists live notes only. */
export class NoteLists extends StoredTables {
  findAll(options: NoteListOptions = {}): NoteList {
    const { page = 1, limit = 50 } = options;
    const offset = (page - 1) * limit;
    const filter = toSearchFilter(this.getDB(), options);
    const ids = toIdQuery(options, filter);
    // Sorting whole notes takes twice as long as sorting their ids. CROSS JOIN reads the rows in the order of the ids.
    const notes = this.prepare<NoteRecord>(
      `SELECT notes.* FROM (${ids.sql}) AS listed CROSS JOIN notes ON notes.id = listed.id`,
    ).all(ids.values);

    const isLastPage = notes.length < limit && (notes.length > 0 || offset === 0);
    const total = isLastPage ? offset + notes.length : this.countNotes(filter);
    return { notes, pagination: toPagination(page, limit, total) };
  }

  /** Notes that were clipped from the web, newest first. */
  findClipped(limit: number): NoteRecord[] {
    return this.prepare<NoteRecord>(
      `SELECT * FROM notes
       WHERE is_deleted = 0 AND iif(json_valid(meta), json_extract(meta, '$.source.type'), NULL) = 'clip'
       ORDER BY created_at DESC, id DESC LIMIT ?`,
    ).all(limit);
  }

  /** The trash, last deleted first. */
  findDeleted({ page = 1, limit = 50 }: PageOptions = {}): NoteList {
    const notes = this.prepare<NoteRecord>(
      'SELECT * FROM notes WHERE is_deleted = 1 ORDER BY deleted_at DESC LIMIT ? OFFSET ?',
    ).all(limit, (page - 1) * limit);
    return {
      notes,
      pagination: toPagination(page, limit, this.countNotes({ sql: 'is_deleted = 1', values: {} })),
    };
  }

  listTitles(): string[] {
    return this.prepare<{ title: string }>("SELECT title FROM notes WHERE is_deleted = 0 AND title <> ''")
      .all()
      .map(({ title }) => title);
  }

  /** Each title with what tells where its note comes from. */
  listOrigins(): NoteOrigin[] {
    return this.prepare<NoteOrigin>(
      `SELECT id, title, created_at, iif(json_valid(meta), json_extract(meta, '$.originalPath'), NULL) AS file
       FROM notes WHERE is_deleted = 0 AND title <> ''`,
    ).all();
  }

  /** The notes whose text may link to a title, those in the trash too. Whoever reads them knows for certain. */
  findLinkingIds(title: string): number[] {
    // Signs can be written in several ways, and LIKE knows both cases of no other letters.
    const letters = title.replace(/[^a-z\d\p{Script=Han}]+/giu, '%');
    return this.prepare<{ id: number }>(
      `SELECT id FROM notes
       WHERE note_type <> 'whiteboard' AND instr(content, '[[') AND content LIKE ?`,
    )
      .all(`%[[%${letters}%`)
      .map(({ id }) => id);
  }

  /** Those that have a todo in a line, also in the trash. The condition is that of an index: other notes aren't read. */
  findWithTasks(): number[] {
    const sql = `SELECT id FROM notes WHERE instr(content, 'app://todo/') AND note_type IS NOT 'whiteboard'`;
    return this.listIds(sql);
  }

  /** Those that have this one. The index of all words knows them at once, however many notes have others. */
  findWithTask(reference: string): number[] {
    const name = encodeURIComponent(reference);
    return this.listIds(
      `SELECT id FROM notes
       WHERE id IN (SELECT rowid FROM notes_fts WHERE notes_fts MATCH ?)
         AND instr(content, ?) AND note_type IS NOT 'whiteboard'`,
      `content : "${name}"`,
      `app://todo/${name}`,
    );
  }

  private listIds(sql: string, ...values: readonly string[]): number[] {
    return this.prepare<{ id: number }>(sql)
      .all(...values)
      .map(({ id }) => id);
  }

  findDeletedIds(): number[] {
    return this.prepare<{ id: number }>('SELECT id FROM notes WHERE is_deleted = 1')
      .all()
      .map(({ id }) => id);
  }

  /** Whether there was ever a note, also one that is long gone for good. */
  wasEverUsed(): boolean {
    return this.prepare("SELECT 1 FROM sqlite_sequence WHERE name = 'notes'").get() !== undefined;
  }

  findPinned(): NoteRecord[] {
    return this.prepare<NoteRecord>(
      'SELECT * FROM notes WHERE is_deleted = 0 AND is_pinned = 1 ORDER BY updated_at DESC',
    ).all();
  }

  findRecent(limit = 10): NoteRecord[] {
    return this.prepare<NoteRecord>(
      'SELECT * FROM notes WHERE is_deleted = 0 ORDER BY updated_at DESC LIMIT ?',
    ).all(limit);
  }

  /** Best matches first: in the title, then in the content, then in the tags. */
  search(query: string, options?: NoteSearchOptions): NoteMatch[] {
    const read = this.prepare<NoteRecord>('SELECT * FROM notes WHERE id = ?');
    return this.findBest(query, options).flatMap(({ id, relevance }) =>
      read.all(id).map((note) => ({ ...note, relevance })),
    );
  }

  /** The notes of `search`, without reading their texts out. */
  searchIds(query: string, options?: NoteSearchOptions): number[] {
    return this.findBest(query, options).map(({ id }) => id);
  }

  countByCategory(): CategoryCount[] {
    return this.prepare<CategoryCount>(
      `SELECT category, count(*) AS count FROM notes WHERE is_deleted = 0
       GROUP BY category ORDER BY count DESC`,
    ).all();
  }

  getStats(): NoteCounts {
    return this.readCounts<NoteCounts>(
      `SELECT count(*) FILTER (WHERE is_deleted = 0) AS total,
              count(*) FILTER (WHERE is_deleted = 0 AND is_pinned = 1) AS pinned,
              count(*) FILTER (WHERE is_deleted = 1) AS deleted,
              count(DISTINCT category) FILTER (WHERE is_deleted = 0) AS categories
       FROM notes`,
    );
  }

  private countNotes({ sql, values }: Filter): number {
    const count = `SELECT count(*) AS total FROM notes WHERE ${sql}`;
    return this.readCounts<{ total: number }>(count, values).total;
  }

  private findBest(query: string, { limit = 50, category = null }: NoteSearchOptions = {}): Found[] {
    const texts = [...searchWords(query), query];
    const notes = findHolding(this.getDB(), texts, toFilter({ category }));
    const found = findWholeOrWords(query, (wanted) => {
      const bits = wanted.reduce((sum, text) => sum | (1 << texts.indexOf(text)), 0);
      return notes
        .filter(({ title, content, tags }) => ((title | content | tags) & bits) === bits)
        .map((note) => ({ ...note, relevance: relevanceOf(note, bits) }));
    });
    found.sort((one, other) => other.relevance - one.relevance || compareChanges(other, one));
    return limit < 0 ? found : found.slice(0, limit);
  }
}

function compareChanges({ updated_at: one }: Holding, { updated_at: other }: Holding): number {
  return Number(one > other) - Number(one < other);
}

function relevanceOf({ title, content }: Holding, bits: number): NoteMatch['relevance'] {
  if ((title & bits) === bits) return 3;
  return (content & bits) === bits ? 2 : 1;
}
