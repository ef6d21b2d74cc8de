import { readTaskNames, type TaskNames } from '../../../common/markdown/taskNames';
import type { NoteRecord } from '../../../common/types/notes/note';
import { ProgramMemory } from './ProgramMemory';

/** What the tasks of a note were called when a program last read or wrote it. The user may have renamed their todos since. */
export class ReadTasks {
  private readonly names = new ProgramMemory<TaskNames>();

  remember(program: string, notes: readonly Pick<NoteRecord, 'id' | 'content'>[]): void {
    for (const { id, content } of notes) {
      // Reading the tasks of hundreds of long texts for nothing would take a while.
      if (content.includes('app://todo/')) this.names.set(program, id, readTaskNames(content));
    }
  }

  find(program: string, noteId: number): TaskNames | undefined {
    return this.names.get(program, noteId);
  }

  /** For a program that starts anew. */
  forget(program: string): void {
    this.names.forget(program);
  }
}
