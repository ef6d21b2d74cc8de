import { localDay } from '../../../common/dueDay';
import { seenText } from '../../../common/markdown/acrossMarks';
import { toTagSearch } from '../../../common/parseTags';
import { findWholeOrWords, plainBlanks } from '../../../common/searchWords';
import type { LocalDay, Pagination } from '../../../common/types/stored';
import type {
  PrioritisedTodo,
  TodoListOptions,
  TodoQuadrant,
  TodoRecord,
  TodosByQuadrant,
} from '../../../common/types/todos/todo';
import { type PageOptions, toPagination } from '../pages';
import { plainBlanksSql } from '../plainBlanksSql';
import { StoredTables } from '../StoredTables';
import { IS_LIVE_MAIN, IS_MAIN } from './conditions';
import {
  byDueDate,
  DUE_INSTANT_SQL,
  DUE_ON_DAY_SQL,
  HAS_TIME,
  isUndoneOn,
  localDayRangeUTC,
  OVERDUE_SQL,
} from './dueDates';

/**
 * DESC applies to the whole sum: 3 for both marks, 2 for important, 1 for urgent, 0 for neither.
 */
const BY_WEIGHT = 'is_important * 2 + is_urgent DESC';

/** The subtasks of a todo in the trash stay as they are, but nobody can see or complete them. */
const IS_SHOWN = `(${IS_MAIN} OR EXISTS (
  SELECT 1 FROM todos AS parent WHERE parent.sync_id = todos.parent_todo_id AND parent.is_deleted = 0
))`;

interface DeletedTodos {
  readonly todos: readonly TodoRecord[];
  readonly pagination: Pagination;
}

export type LinkingTodo = Pick<TodoRecord, 'id' | 'content' | 'description'>;

/** Lists hold main todos: a subtask is found through its parent. */
export class TodoLists extends StoredTables {
  findAll(options: TodoListOptions = {}): TodoRecord[] {
    const { includeCompleted = true, includeDeleted = false } = options;
    const conditions = [IS_MAIN];
    // With includeDeleted the trash is added to the list; it doesn't become a list of the trash
    // alone.
    if (!includeDeleted) conditions.push('is_deleted = 0');
    if (!includeCompleted) conditions.push('is_completed = 0');
    return this.prepare<TodoRecord>(
      `SELECT * FROM todos WHERE ${conditions.join(' AND ')} ORDER BY ${orderOf(options)}`,
    ).all();
  }

  /** The texts of those that may link to notes, subtasks too. */
  findLinking(): LinkingTodo[] {
    // instr answers 0 where nothing is found, which counts as false, and null for a null
    // description, which hides no match in content. A "[[" is only a hint: whether a link follows
    // is for the caller to find out.
    return this.prepare<LinkingTodo>(
      `SELECT id, content, ifnull(description, '') AS description FROM todos
       WHERE is_deleted = 0 AND (instr(content, '[[') OR instr(description, '[['))`,
    ).all();
  }

  findByQuadrant(includeCompleted = false): TodosByQuadrant {
    const quadrants: Record<TodoQuadrant, TodoRecord[]> = {
      urgent_important: [],
      not_urgent_important: [],
      urgent_not_important: [],
      not_urgent_not_important: [],
    };
    for (const todo of this.findAll({ includeCompleted })) quadrants[quadrantOf(todo)].push(todo);
    return quadrants;
  }

  findByPriority(): PrioritisedTodo[] {
    return this.findPrioritised(`ORDER BY ${BY_WEIGHT}, created_at DESC`);
  }

  findByDueDate(): PrioritisedTodo[] {
    return this.findPrioritised(`ORDER BY ${byDueDate()}, created_at DESC`);
  }

  findByCreatedAt(): PrioritisedTodo[] {
    return this.findPrioritised('ORDER BY created_at DESC');
  }

  /** Looks in content and description, those of subtasks too, and for "#tag" in the tags; "%" and "_" are wildcards. */
  search(query: string): PrioritisedTodo[] {
    return findWholeOrWords(query, (texts) => this.findHolding(texts));
  }

  /** The trash, subtasks included, by the time of deletion. */
  findDeleted({ page = 1, limit = 50 }: PageOptions = {}): DeletedTodos {
    const todos = this.prepare<TodoRecord>(
      'SELECT * FROM todos WHERE is_deleted = 1 ORDER BY deleted_at DESC, id DESC LIMIT ? OFFSET ?',
    ).all(limit, (page - 1) * limit);
    const { total } = this.readCounts<{ total: number }>(
      'SELECT count(*) AS total FROM todos WHERE is_deleted = 1',
    );
    return { todos, pagination: toPagination(page, limit, total) };
  }

  /** Those that carry the mark of an earlier form of repeating todos; by far not all that repeat. */
  findRecurringTodos(): TodoRecord[] {
    return this.prepare<TodoRecord>(
      `SELECT * FROM todos WHERE is_deleted = 0 AND is_completed = 0 AND is_recurring = 1 ORDER BY next_due_date`,
    ).all();
  }

  findByDate(day: LocalDay): TodoRecord[] {
    const condition = `${IS_LIVE_MAIN} AND ${DUE_ON_DAY_SQL} AND ${isUndoneOn('?')}`;
    // Values follow the order of the question marks: those of DUE_ON_DAY_SQL first, the day for
    // isUndoneOn last.
    return this.findOpen(condition, day, ...localDayRangeUTC(day), day);
  }

  findDueToday(): TodoRecord[] {
    return this.findByDate(localDay(new Date()));
  }

  findOverdue(): TodoRecord[] {
    // Day and instant come from one reading of the clock, so midnight can't fall between them.
    const now = new Date();
    const today = localDay(now);
    const condition = `${IS_LIVE_MAIN} AND ${OVERDUE_SQL} AND ${isUndoneOn('?')}`;
    return this.findOpen(condition, today, now.toISOString(), today);
  }

  /** Open todos with a time of day, subtasks too. Takes ISO times in UTC; `until` is included. */
  findDueBetween(after: string, until: string): TodoRecord[] {
    return this.findOpen(
      `is_deleted = 0 AND ${HAS_TIME} AND ${DUE_INSTANT_SQL} > ? AND ${DUE_INSTANT_SQL} <= ? AND ${IS_SHOWN}`,
      after,
      until,
    );
  }

  private findHolding(texts: readonly string[]): PrioritisedTodo[] {
    const holds = texts.map((text, index) => {
      // The ids travel as one JSON value, so their number meets no limit on bound values.
      const isDescribed = `id IN (SELECT value FROM json_each(@described${index}))`;
      const isHeld = `(${plainBlanksSql('content', plainBlanks(text))} LIKE @text${index} OR description LIKE @text${index} OR tags LIKE @tag${index} OR ${isDescribed})`;
      return `AND (${isHeld} OR sync_id IN (SELECT parent_todo_id FROM todos WHERE is_deleted = 0 AND ${isHeld}))`;
    });
    const described = texts.map((text, index) => [`described${index}`, this.findDescribed(text)]);
    const patterns = texts.flatMap((text, index) => {
      // A null pattern makes LIKE answer null, which is no match, so the tags don't count for a
      // text without the sign.
      const tag = toTagSearch(text);
      // Only the sign tells that a tag is meant.
      return [
        [`text${index}`, `%${plainBlanks(text)}%`],
        [`tag${index}`, tag === text.trim() ? null : `%${tag}%`],
      ];
    });
    return this.findPrioritised(
      `${holds.join(' ')} ORDER BY created_at DESC`,
      Object.fromEntries([...patterns, ...described]),
    );
  }

  /** Descriptions are Markdown, which has marks among the words. Answers the ids as JSON. */
  private findDescribed(text: string): string {
    const seen = seenText(text);
    // The comparison drops null descriptions as well as empty ones, so each test gets a text.
    // Subtasks are included, as the query looks among them too.
    const todos = this.prepare<Pick<TodoRecord, 'id' | 'description'>>(
      "SELECT id, description FROM todos WHERE is_deleted = 0 AND description <> ''",
    ).all();
    return JSON.stringify(todos.filter(({ description }) => seen.test(description)).map(({ id }) => id));
  }

  /**
   * The rest follows a WHERE condition, so it has to begin with AND or ORDER BY.
   */
  private findPrioritised(
    rest: string,
    values: Readonly<Record<string, string | null>> = {},
  ): PrioritisedTodo[] {
    return this.prepare<PrioritisedTodo>(
      `SELECT *, content AS title, CASE
         WHEN is_important = 1 AND is_urgent = 1 THEN 'urgent'
         WHEN is_important = 1 THEN 'important'
         WHEN is_urgent = 1 THEN 'normal'
         ELSE 'low'
       END AS priority
       FROM todos WHERE ${IS_LIVE_MAIN} ${rest}`,
    ).all(values);
  }

  /**
   * The condition is joined with AND, so an OR at its top level needs brackets of its own.
   */
  private findOpen(condition: string, ...values: readonly string[]): TodoRecord[] {
    return this.prepare<TodoRecord>(
      `SELECT * FROM todos WHERE is_completed = 0 AND ${condition} ORDER BY ${byDueDate()}`,
    ).all(...values);
  }
}

/** Only words that stand here reach the SQL text, whatever a caller sends. */
function orderOf({ sortBy, sortOrder }: TodoListOptions): string {
  // Anything but "desc" in some mix of cases, a missing order too, sorts upwards.
  const direction = String(sortOrder).toUpperCase() === 'DESC' ? 'DESC' : 'ASC';
  switch (sortBy) {
    case 'due_date':
      return `${byDueDate(direction)}, created_at`;
    case 'created_at':
    case 'updated_at':
      return `${sortBy} ${direction}`;
    default:
      // An unknown or missing sortBy ends here, and the asked direction then has no effect.
      return `${BY_WEIGHT}, ${byDueDate()}, created_at`;
  }
}

function quadrantOf({ is_important, is_urgent }: TodoRecord): TodoQuadrant {
  if (is_important) return is_urgent ? 'urgent_important' : 'not_urgent_important';
  return is_urgent ? 'urgent_not_important' : 'not_urgent_not_important';
}
