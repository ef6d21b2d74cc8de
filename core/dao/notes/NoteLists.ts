import { findWholeOrWords } from '../../../common/searchWords';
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
import { type Filter, toFilter, toIdQuery } from './listQuery';

type NoteCounts = Omit<NoteStats, 'categoryStats'>;
type CategoryCount = NoteStats['categoryStats'][number];

type ToColumns = (relevance: string) => string;

/** What doesn't say otherwise lists live notes only. */
export class NoteLists extends StoredTables {
  findAll(options: NoteListOptions = {}): NoteList {
    const { page = 1, limit = 50 } = options;
    const offset = (page - 1) * limit;
    const ids = toIdQuery(options);
    // Sorting whole notes takes twice as long as sorting their ids. CROSS JOIN reads the rows in the order of the ids.
    const notes = this.prepare<NoteRecord>(
      `SELECT notes.* FROM (${ids.sql}) AS listed CROSS JOIN notes ON notes.id = listed.id`,
    ).all(ids.values);

    const isLastPage = notes.length < limit && (notes.length > 0 || offset === 0);
    const total = isLastPage ? offset + notes.length : this.countNotes(toFilter(options));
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

  findDeletedIds(): number[] {
    return this.prepare<{ id: number }>('SELECT id FROM notes WHERE is_deleted = 1')
      .all()
      .map(({ id }) => id);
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
    return this.runSearch<NoteMatch>(query, options, (relevance) => `*, ${relevance} AS relevance`);
  }

  /** The notes of `search`, without reading their texts out. */
  searchIds(query: string, options?: NoteSearchOptions): number[] {
    return this.runSearch<{ id: number }>(query, options, () => 'id').map(({ id }) => id);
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

  private runSearch<Row>(query: string, options: NoteSearchOptions | undefined, toColumns: ToColumns): Row[] {
    return findWholeOrWords(query, (texts) => this.findHolding<Row>(texts, options, toColumns));
  }

  private findHolding<Row>(
    texts: readonly string[],
    { limit = 50, category = null }: NoteSearchOptions = {},
    toColumns: ToColumns,
  ): Row[] {
    const bytes = texts.map(pickForeignBytes);
    const holds = texts.map((_, index) => {
      // LIKE is slow to find a character that is not ASCII, and the texts of years are long.
      const mayMatch = bytes[index]?.length ? `instr(CAST(content AS BLOB), @bytes${index}) AND` : '';
      const pattern = `LIKE @pattern${index}`;
      return `(title ${pattern} OR (${mayMatch} content ${pattern}) OR tags ${pattern})`;
    });
    const allIn = (column: string) =>
      texts.map((_, index) => `${column} LIKE @pattern${index}`).join(' AND ');
    const relevance = `CASE WHEN ${allIn('title')} THEN 3 WHEN ${allIn('content')} THEN 2 ELSE 1 END`;
    return this.prepare<Row>(
      `SELECT ${toColumns(relevance)} FROM notes
       WHERE is_deleted = 0 ${category ? 'AND category = @category' : ''} AND ${holds.join(' AND ')}
       ORDER BY ${relevance} DESC, updated_at DESC LIMIT @limit`,
    ).all({
      ...Object.fromEntries(texts.map((text, index) => [`pattern${index}`, `%${text}%`])),
      ...Object.fromEntries(bytes.map((part, index) => [`bytes${index}`, part])),
      category,
      limit,
    });
  }
}

/**
 * Bytes that stand in each text with the query: no wildcard, nor any letter that LIKE takes in both cases, is among them. The
 * first byte of a character is left out, as most Chinese ones share a few.
 */
function pickForeignBytes(query: string): Buffer {
  const [longest = ''] = (query.match(/[^\0-\x7f]+/g) ?? []).sort((a, b) => b.length - a.length);
  return Buffer.from(longest).subarray(1);
}
