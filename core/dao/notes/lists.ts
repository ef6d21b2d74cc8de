/*
 * Reads notes in lists, by search and as counts, through statements from `prepareOnce` and
 * `readCounts`. A list goes from `toFilter` to `toIdQuery` and then to `findAll`, which fetches
 * the whole rows and works out the total with the same filter. A search goes through `runSearch`
 * to `findHolding`, which filters and ranks in a single statement. Deleted notes stay out unless
 * `includeDeleted` is set or the trash itself is asked for.
 */
import type { Database } from 'better-sqlite3';
import { findWholeOrWords } from '../../../common/searchWords';
import type {
  NoteList,
  NoteListOptions,
  NoteMatch,
  NoteRecord,
  NoteSearchOptions,
  NoteStats,
} from '../../../common/types/notes/note';
import type { Pagination } from '../../../common/types/stored';
import { prepareOnce, readCounts } from '../prepareOnce';

export interface PageOptions {
  /** From 1. */
  readonly page?: number;
  readonly limit?: number;
}

export type NoteCounts = Omit<NoteStats, 'categoryStats'>;
export type CategoryCount = NoteStats['categoryStats'][number];

/**
 * SQL can't bind the name of a column as a value, so the name goes into the text and has to come
 * from this list.
 */
const SORT_COLUMNS: readonly string[] = ['updated_at', 'created_at', 'title'];

export function findAll(db: Database, options: NoteListOptions = {}): NoteList {
  const { page = 1, limit = 50 } = options;
  const offset = (page - 1) * limit;
  const ids = toIdQuery(options);
  // Sorting whole notes takes twice as long as sorting their ids. CROSS JOIN reads the rows in the order of the ids.
  const notes = prepareOnce<NoteRecord>(
    db,
    `SELECT notes.* FROM (${ids.sql}) AS listed CROSS JOIN notes ON notes.id = listed.id`,
  ).all(ids.values);

  // A page that isn't full ends the list, so its total needs no second query: page 2 with a limit
  // of 3 and one row gives 3 + 1 = 4. An empty page after the first may lie far behind the end,
  // and a full one may have followers; both are counted.
  const isLastPage = notes.length < limit && (notes.length > 0 || offset === 0);
  const total = isLastPage ? offset + notes.length : countNotes(db, toFilter(options));
  return { notes, pagination: toPagination(page, limit, total) };
}

/**
 * `json_extract` fails on text that is no JSON, and one such `meta` would end the whole query, so
 * `iif` checks it first. The id settles the order of notes created at the same time.
 */
export function findClipped(db: Database, limit: number): NoteRecord[] {
  return prepareOnce<NoteRecord>(
    db,
    `SELECT * FROM notes
     WHERE is_deleted = 0 AND iif(json_valid(meta), json_extract(meta, '$.source.type'), NULL) = 'clip'
     ORDER BY created_at DESC, id DESC LIMIT ?`,
  ).all(limit);
}

/** The ids of `findAll`. */
export function toIdQuery(options: NoteListOptions): Filter {
  const { page = 1, limit = 50, sortBy = '', sortOrder = '', pinnedFirst = true } = options;
  const filter = toFilter(options);
  // Only these words may reach the SQL text, whatever a caller sends.
  const column = SORT_COLUMNS.includes(sortBy) ? sortBy : 'updated_at';
  // Anything but "asc", in capitals or not, sorts downwards.
  const direction = sortOrder.toUpperCase() === 'ASC' ? 'ASC' : 'DESC';
  const order = `${pinnedFirst ? 'is_pinned DESC, ' : ''}${column} ${direction}`;
  return {
    sql: `SELECT id FROM notes WHERE ${filter.sql} ORDER BY ${order} LIMIT @limit OFFSET @offset`,
    values: { ...filter.values, limit, offset: (page - 1) * limit },
  };
}

/**
 * The two parts belong together: `sql` names its parameters, and `values` holds what they stand
 * for.
 */
interface Filter {
  readonly sql: string;
  readonly values: Readonly<Record<string, unknown>>;
}

function toFilter({ category, tags, search, includeDeleted = false }: NoteListOptions): Filter {
  // Keeps the WHERE valid when no other condition joins it.
  const conditions = ['1'];
  if (!includeDeleted) conditions.push('is_deleted = 0');
  if (category) conditions.push('category = @category');
  // The search isn't escaped, so "%" and "_" work as wildcards. LIKE ignores case for ASCII
  // letters only.
  if (search) conditions.push(`(title LIKE @pattern OR content LIKE @pattern)`);
  if (tags && tags.length > 0) {
    // One matching tag is enough, and a part of a tag counts: "a" finds a note tagged "cat".
    conditions.push(`EXISTS (SELECT 1 FROM json_each(@tags) WHERE notes.tags LIKE '%' || value || '%')`);
  }
  // All names are there each time, but only those that the SQL mentions are read. Without a search
  // the pattern would be "%undefined%", and no condition uses it.
  return {
    sql: conditions.join(' AND '),
    values: { category, tags: JSON.stringify(tags), pattern: `%${search}%` },
  };
}

function countNotes(db: Database, { sql, values }: Filter): number {
  return readCounts<{ total: number }>(db, `SELECT count(*) AS total FROM notes WHERE ${sql}`, values).total;
}

/**
 * Five notes with a limit of 2 make 3 pages, and no notes make 0. The limit must be above 0, as it
 * divides.
 */
export function toPagination(page: number, limit: number, total: number): Pagination {
  return { page, limit, total, totalPages: Math.ceil(total / limit) };
}

/** The trash, last deleted first. */
export function findDeleted(db: Database, { page = 1, limit = 50 }: PageOptions = {}): NoteList {
  const notes = prepareOnce<NoteRecord>(
    db,
    'SELECT * FROM notes WHERE is_deleted = 1 ORDER BY deleted_at DESC LIMIT ? OFFSET ?',
  ).all(limit, (page - 1) * limit);
  return {
    notes,
    pagination: toPagination(page, limit, countNotes(db, { sql: 'is_deleted = 1', values: {} })),
  };
}

export function findDeletedIds(db: Database): number[] {
  return prepareOnce<{ id: number }>(db, 'SELECT id FROM notes WHERE is_deleted = 1')
    .all()
    .map(({ id }) => id);
}

export function findPinned(db: Database): NoteRecord[] {
  return prepareOnce<NoteRecord>(
    db,
    'SELECT * FROM notes WHERE is_deleted = 0 AND is_pinned = 1 ORDER BY updated_at DESC',
  ).all();
}

export function findRecent(db: Database, limit = 10): NoteRecord[] {
  return prepareOnce<NoteRecord>(
    db,
    'SELECT * FROM notes WHERE is_deleted = 0 ORDER BY updated_at DESC LIMIT ?',
  ).all(limit);
}

/** Best matches first: in the title, then in the content, then in the tags. */
export function search(db: Database, query: string, options?: NoteSearchOptions): NoteMatch[] {
  return runSearch<NoteMatch>(db, query, options, (relevance) => `*, ${relevance} AS relevance`);
}

/** The notes of `search`, without reading their texts out. */
export function searchIds(db: Database, query: string, options?: NoteSearchOptions): number[] {
  return runSearch<{ id: number }>(db, query, options, () => 'id').map(({ id }) => id);
}

/**
 * Gets the SQL expression of the rank and returns the columns to select. The result becomes part
 * of the statement, so it must never carry input.
 */
type ToColumns = (relevance: string) => string;

function runSearch<Row>(
  db: Database,
  query: string,
  options: NoteSearchOptions | undefined,
  toColumns: ToColumns,
): Row[] {
  // `findWholeOrWords` decides which texts to look for; this callback only runs the query for
  // them.
  return findWholeOrWords(query, (texts) => findHolding<Row>(db, texts, options, toColumns));
}

function findHolding<Row>(
  db: Database,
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
  const allIn = (column: string) => texts.map((_, index) => `${column} LIKE @pattern${index}`).join(' AND ');
  // A rank above 1 needs all texts in one column: with "apple" in the content and "b" in the
  // title, a note gets 1.
  const relevance = `CASE WHEN ${allIn('title')} THEN 3 WHEN ${allIn('content')} THEN 2 ELSE 1 END`;
  // The order repeats the expression instead of naming a column, so it also works when only ids
  // are selected.
  return prepareOnce<Row>(
    db,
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

/**
 * Bytes that stand in each text with the query: no wildcard, nor any letter that LIKE takes in both cases, is among them. The
 * first byte of a character is left out, as most Chinese ones share a few.
 */
function pickForeignBytes(query: string): Buffer {
  // Takes the longest run of characters outside ASCII: "苹果 pie" gives "苹果", 6 bytes in UTF-8, of
  // which 5 remain. LIKE compares these characters exactly, so their bytes must be in each content
  // that matches.
  const [longest = ''] = (query.match(/[^\0-\x7f]+/g) ?? []).sort((a, b) => b.length - a.length);
  return Buffer.from(longest).subarray(1);
}

/**
 * A category without live notes doesn't appear at all, rather than with a count of 0.
 */
export function countByCategory(db: Database): CategoryCount[] {
  return prepareOnce<CategoryCount>(
    db,
    `SELECT category, count(*) AS count FROM notes WHERE is_deleted = 0
     GROUP BY category ORDER BY count DESC`,
  ).all();
}

export function getStats(db: Database): NoteCounts {
  // One pass over the table gives all four numbers, and an empty table gives zeros.
  return readCounts<NoteCounts>(
    db,
    `SELECT count(*) FILTER (WHERE is_deleted = 0) AS total,
            count(*) FILTER (WHERE is_deleted = 0 AND is_pinned = 1) AS pinned,
            count(*) FILTER (WHERE is_deleted = 1) AS deleted,
            count(DISTINCT category) FILTER (WHERE is_deleted = 0) AS categories
     FROM notes`,
  );
}
