import type { Database } from 'better-sqlite3';
import { findWholeOrWords } from '../../../common/searchWords';
import type { Pagination } from '../../../common/types/stored';
import type {
  PrioritisedTodo,
  TodoListOptions,
  TodoQuadrant,
  TodoRecord,
  TodosByQuadrant,
} from '../../../common/types/todos/todo';
import { prepareOnce, readCounts } from '../prepareOnce';
import { IS_LIVE_MAIN, IS_MAIN } from './conditions';
import { byDueDate } from './dueDates';

/**
 * Gives 3 for important and urgent, 2 for important, 1 for urgent and 0 for neither, the same
 * ranking as the priority names below. DESC applies to the whole sum.
 */
const BY_WEIGHT = 'is_important * 2 + is_urgent DESC';

export function findAll(db: Database, options: TodoListOptions = {}): TodoRecord[] {
  const { includeCompleted = true, includeDeleted = false } = options;
  // The OR within `IS_MAIN` has its own parentheses, so further conditions can be joined by AND.
  const conditions = [IS_MAIN];
  if (!includeDeleted) conditions.push('is_deleted = 0');
  if (!includeCompleted) conditions.push('is_completed = 0');
  return prepareOnce<TodoRecord>(
    db,
    `SELECT * FROM todos WHERE ${conditions.join(' AND ')} ORDER BY ${orderOf(options)}`,
  ).all();
}

/** Only words that stand here reach the SQL text, whatever a caller sends. */
function orderOf({ sortBy, sortOrder }: TodoListOptions): string {
  // A missing order becomes the text "UNDEFINED" here and so counts as ascending.
  const direction = String(sortOrder).toUpperCase() === 'DESC' ? 'DESC' : 'ASC';
  switch (sortBy) {
    case 'due_date':
      return `${byDueDate(direction)}, created_at`;
    case 'created_at':
    case 'updated_at':
      return `${sortBy} ${direction}`;
    default:
      // `sortOrder` has no effect here: the heaviest come first, then the earliest due, then the
      // oldest.
      return `${BY_WEIGHT}, ${byDueDate()}, created_at`;
  }
}

export function findByQuadrant(db: Database, includeCompleted = false): TodosByQuadrant {
  const quadrants: Record<TodoQuadrant, TodoRecord[]> = {
    urgent_important: [],
    not_urgent_important: [],
    urgent_not_important: [],
    not_urgent_not_important: [],
  };
  for (const todo of findAll(db, { includeCompleted })) quadrants[quadrantOf(todo)].push(todo);
  return quadrants;
}

function quadrantOf({ is_important, is_urgent }: TodoRecord): TodoQuadrant {
  if (is_important) return is_urgent ? 'urgent_important' : 'not_urgent_important';
  return is_urgent ? 'urgent_not_important' : 'not_urgent_not_important';
}

export function findByPriority(db: Database): PrioritisedTodo[] {
  return findPrioritised(db, `ORDER BY ${BY_WEIGHT}, created_at DESC`);
}

export function findByDueDate(db: Database): PrioritisedTodo[] {
  return findPrioritised(db, `ORDER BY ${byDueDate()}, created_at DESC`);
}

export function findByCreatedAt(db: Database): PrioritisedTodo[] {
  return findPrioritised(db, 'ORDER BY created_at DESC');
}

/** Looks in content and description; "%" and "_" are wildcards. */
export function search(db: Database, query: string): PrioritisedTodo[] {
  return findWholeOrWords(query, (texts) => findHolding(db, texts));
}

function findHolding(db: Database, texts: readonly string[]): PrioritisedTodo[] {
  const holds = texts.map((_, index) => `AND (content LIKE @text${index} OR description LIKE @text${index})`);
  const patterns = texts.map((text, index) => [`text${index}`, `%${text}%`]);
  return findPrioritised(db, `${holds.join(' ')} ORDER BY created_at DESC`, Object.fromEntries(patterns));
}

function findPrioritised(db: Database, rest: string, values: Record<string, string> = {}): PrioritisedTodo[] {
  return prepareOnce<PrioritisedTodo>(
    db,
    `SELECT *, content AS title, CASE
       WHEN is_important = 1 AND is_urgent = 1 THEN 'urgent'
       WHEN is_important = 1 THEN 'important'
       WHEN is_urgent = 1 THEN 'normal'
       ELSE 'low'
     END AS priority
     FROM todos WHERE ${IS_LIVE_MAIN} ${rest}`,
  ).all(values);
}

export interface PageOptions {
  /**
   * Counted from 1: page 2 with a limit of 50 skips the first 50 rows.
   */
  readonly page?: number;
  readonly limit?: number;
}

export interface DeletedTodos {
  readonly todos: readonly TodoRecord[];
  readonly pagination: Pagination;
}

/** The trash, subtasks included, by the time of deletion. */
export function findDeleted(db: Database, { page = 1, limit = 50 }: PageOptions = {}): DeletedTodos {
  const todos = prepareOnce<TodoRecord>(
    db,
    'SELECT * FROM todos WHERE is_deleted = 1 ORDER BY deleted_at DESC, id DESC LIMIT ? OFFSET ?',
  ).all(limit, (page - 1) * limit);
  // The page holds at most `limit` rows, so the total needs its own query, with the same condition
  // as above.
  const { total } = readCounts<{ total: number }>(
    db,
    'SELECT count(*) AS total FROM todos WHERE is_deleted = 1',
  );
  return { todos, pagination: { page, limit, total, totalPages: Math.ceil(total / limit) } };
}

/** Those that carry the mark of an earlier form of repeating todos; by far not all that repeat. */
export function findRecurringTodos(db: Database): TodoRecord[] {
  return prepareOnce<TodoRecord>(
    db,
    `SELECT * FROM todos WHERE is_deleted = 0 AND is_completed = 0 AND is_recurring = 1 ORDER BY next_due_date`,
  ).all();
}
