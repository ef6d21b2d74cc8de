/*
 * Builds the SQL of a note list as text with named values, without running it. `toFilter` makes
 * the condition, and `toIdQuery` puts it into a sorted and paged query for ids.
 */
import type { NoteListOptions } from '../../../common/types/notes/note';

const SORT_COLUMNS: readonly string[] = ['updated_at', 'created_at', 'title'];

export interface Filter {
  readonly sql: string;
  readonly values: Readonly<Record<string, unknown>>;
}

/** The ids of the list. */
export function toIdQuery(options: NoteListOptions, filter: Filter): Filter {
  const { page = 1, limit = 50, sortBy = '', sortOrder = '', pinnedFirst = true } = options;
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

/** `found` are the only ones that can be listed. */
export function toFilter(
  { category, tags, includeDeleted = false }: NoteListOptions,
  found?: readonly number[],
): Filter {
  // Keeps the WHERE valid when no other condition joins it.
  const conditions = ['1'];
  if (!includeDeleted) conditions.push('is_deleted = 0');
  if (category) conditions.push('category = @category');
  // An empty array counts as given and lists nothing; only a missing one drops the condition.
  if (found) conditions.push('id IN (SELECT value FROM json_each(@found))');
  if (tags && tags.length > 0) {
    conditions.push(`EXISTS (SELECT 1 FROM json_each(@tags) WHERE notes.tags LIKE '%' || value || '%')`);
  }
  return {
    sql: conditions.join(' AND '),
    values: { category, tags: JSON.stringify(tags), found: JSON.stringify(found) },
  };
}
