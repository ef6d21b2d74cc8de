import type { NoteRecord } from '../../common/types/notes/note';
import type { TodoRecord } from '../../common/types/todos/todo';

export interface TaskOptions {
  /**
   * Whose the linked tasks of a new text are. A tick that a todo refuses is put back in the text of the "user", which has to be
   * stored, and fails the write of a "program". A "reader" is one that may not change todos. In a text from "another time" the
   * tasks say what their todos say by now.
   */
  readonly tasksOf?: 'user' | 'program' | 'reader' | 'another time';
}

/** Keeps todos and their lines in notes in step. It is told of each write inside its transaction. */
export interface TaskFollower {
  noteEdited(before: string, note: NoteRecord, options?: TaskOptions): void;
  todoChanged(before: TodoRecord, todo: TodoRecord): void;
  todoRestored(todo: TodoRecord): void;
}
