import type { Database } from 'better-sqlite3';
import type { TodoTexts } from '../../../common/types/todos/todo';
import { prepareOnce } from '../prepareOnce';

/** Of the texts of a todo, what the program has written itself. It may end between two writes, and go on from its own text. */
export function findOwnTexts(db: Database, id: number, program: string): TodoTexts | undefined {
  return prepareOnce<TodoTexts>(
    db,
    'SELECT content, description, tags FROM program_texts WHERE todo_id = ? AND program = ?',
  ).get(id, program);
}

export function keepOwnTexts(db: Database, id: number, program: string, texts: TodoTexts): void {
  prepareOnce(
    db,
    `INSERT OR REPLACE INTO program_texts (todo_id, program, content, description, tags)
     VALUES (@id, @program, @content, @description, @tags)`,
  ).run({ ...texts, id, program });
}
