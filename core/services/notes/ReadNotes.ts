import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { addKnown, addSent, ProgramMemory } from '../todos/ProgramMemory';

/** Many clients list all notes. Those that a program read longest ago count as never read. */
const MOST_CHARACTERS = 10_000_000;

/**
 * What each program beside the user knows of notes: what it was given, or has written since. The answer to a write doesn't
 * count. Many go on from their own text, which the user may have added to.
 */
export class ReadNotes {
  private readonly notes = new ProgramMemory<NoteColumnChanges>();

  remember(program: string, notes: readonly (NoteColumnChanges & Pick<NoteRecord, 'id'>)[]): void {
    for (const { id, ...fields } of notes) {
      this.notes.set(program, id, addKnown(this.notes.get(program, id), fields));
    }
    this.notes.keepLatest(program, MOST_CHARACTERS, ({ content = '' }) => content.length);
  }

  noteWritten(program: string, sent: NoteColumnChanges, written: NoteRecord): void {
    const { id } = written;
    const known = addSent(this.notes.get(program, id), sent, { written, joined: ['content', 'tags'] });
    this.notes.set(program, id, known);
  }

  find(program: string, id: number): NoteColumnChanges | undefined {
    return this.notes.get(program, id);
  }

  /** For a program that starts anew. */
  forget(program: string): void {
    this.notes.forget(program);
  }
}
