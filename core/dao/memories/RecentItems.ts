import type { Database } from 'better-sqlite3';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { prepareOnce } from '../prepareOnce';

/** What the user has written: title and content, or content and description. */
export type Words = readonly (string | null)[];

const WORDS = { note: 'title, content FROM notes', todo: 'content, description FROM todos' } as const;

const LIVE = 'coalesce(is_deleted, 0) = 0';

/** The notes and todos that the memory follows. Ids come first and rows one by one: all at once can be gigabytes. */
export class RecentItems {
  constructor(private readonly db: Database) {}

  /** The most recently changed first. */
  ids(table: 'notes' | 'todos', days: number): number[] {
    const since = "datetime('now', @ago)";
    return prepareOnce<number>(
      this.db,
      `SELECT id FROM ${table} WHERE ${LIVE} AND (updated_at >= ${since} OR created_at >= ${since})
       ORDER BY updated_at DESC, id DESC`,
    )
      .pluck()
      .all({ ago: `-${days} days` });
  }

  /** Nothing for a note of a single character or none. */
  note(id: number): NoteRecord | undefined {
    const sql = `SELECT * FROM notes WHERE id = ? AND ${LIVE} AND length(content) > 1`;
    return prepareOnce<NoteRecord>(this.db, sql).get(id);
  }

  todo(id: number): TodoRecord | undefined {
    return prepareOnce<TodoRecord>(this.db, `SELECT * FROM todos WHERE id = ? AND ${LIVE}`).get(id);
  }

  /** The source keys of all notes and todos, also of what can come back from the trash. */
  allSources(): string[] {
    const sql = "SELECT 'note:' || id FROM notes UNION ALL SELECT 'todo:' || id FROM todos";
    return prepareOnce<string>(this.db, sql).pluck().all();
  }

  /** Nothing for a memory that follows no note or todo, or one that is gone. */
  wordsBehind(sourceKey: string | null | undefined): Words | undefined {
    const [, kind, id] = /^(note|todo):(\d+)$/.exec(sourceKey ?? '') ?? [];
    if (kind !== 'note' && kind !== 'todo') return undefined;
    return prepareOnce<Words>(this.db, `SELECT ${WORDS[kind]} WHERE id = ?`).raw().get(Number(id));
  }
}
