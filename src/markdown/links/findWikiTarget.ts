import type { NoteRecord } from '../../../common/types/notes/note';

type TitledNote = Pick<NoteRecord, 'title' | 'updated_at' | 'created_at'>;

/** The note that a wiki link means. Of several with its title, the one that was changed last. */
export function findWikiTarget<Note extends TitledNote>(
  notes: readonly Note[],
  title: string,
): Note | undefined {
  let newest: Note | undefined;
  for (const note of notes) {
    if (isSameTitle(note.title, title) && (!newest || lastChange(note) > lastChange(newest))) newest = note;
  }
  return newest;
}

export function isSameTitle(one: string, other: string): boolean {
  return one.trim().toLowerCase() === other.trim().toLowerCase();
}

function lastChange({ updated_at, created_at }: TitledNote): string {
  return updated_at || created_at || '';
}
