/*
 * Looks for several texts in the notes in a single pass and turns the search of a list into a
 * filter by ids. SQL tests titles and tags, while the content goes row by row through the test
 * that `createTextTest` builds. `toSearchFilter` narrows the rows with the list's own filter
 * first, then hands the ids it found back to `toFilter`.
 */
import type { Database } from 'better-sqlite3';
import { toTagSearch } from '../../../common/parseTags';
import { plainBlanks } from '../../../common/searchWords';
import type { NoteListOptions } from '../../../common/types/notes/note';
import { plainBlanksSql } from '../plainBlanksSql';
import { prepareOnce } from '../prepareOnce';
import { createTextTest } from './createTextTest';
import { type Filter, toFilter } from './listQuery';

/** Where a note holds which of the texts: one bit for each. */
export interface Holding {
  readonly id: number;
  readonly updated_at: string;
  /**
   * Bit n belongs to the text at index n: of the texts "a" and "b", a title with only "b" gives 2.
   */
  readonly title: number;
  readonly content: number;
  readonly tags: number;
}

interface Row extends Omit<Holding, 'content'> {
  readonly content: Buffer;
  readonly note_type: string | null;
}

/** Reads each note once, for all texts together: that takes the longest. A text that needs another one stands behind that. */
export function findHolding(db: Database, given: readonly string[], { sql, values }: Filter): Holding[] {
  // The index in this array names the bit and the SQL parameters alike, so the order must stay the
  // same down to the end.
  const texts = given.map(plainBlanks);
  // LIKE gives 0 or 1, which is shifted to the bit of its text. At least one text is needed, or
  // the column would have no expression.
  const bitsOf = (column: 'title' | 'tags') =>
    texts
      .map((text, index) => `((${plainBlanksSql(column, text)} LIKE @${column}${index}) << ${index})`)
      .join(' | ');
  const rows = prepareOnce<Row>(
    db,
    `SELECT id, updated_at, note_type, CAST(ifnull(content, '') AS BLOB) AS content,
            ${bitsOf('title')} AS title, ${bitsOf('tags')} AS tags FROM notes WHERE ${sql}`,
  ).iterate({
    ...values,
    ...Object.fromEntries(texts.map((text, index) => [`title${index}`, `%${text}%`])),
    ...Object.fromEntries(texts.map((text, index) => [`tags${index}`, `%${toTagSearch(text)}%`])),
  });
  const testContent = createTextTest(texts);
  const found: Holding[] = [];
  for (const { id, updated_at, title, tags, ...note } of rows) {
    const content = testContent(note, title | tags);
    // A note without a single bit is left out.
    if (title | content | tags) found.push({ id, updated_at, title, content, tags });
  }
  return found;
}

/** The notes of a list, with its search. */
export function toSearchFilter(db: Database, options: NoteListOptions): Filter {
  const filter = toFilter(options);
  if (!options.search) return filter;
  // A match in the tags alone doesn't put a note into the list.
  const found = findHolding(db, [options.search], filter).filter(({ title, content }) => title | content);
  return toFilter(
    options,
    found.map(({ id }) => id),
  );
}
