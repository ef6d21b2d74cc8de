import { parseWikiLinkTarget, toTitleKey, type WikiLink } from '../../../common/markdown/wikiLinks';
import type { NoteRecord } from '../../../common/types/notes/note';

type TitledNote = Pick<NoteRecord, 'title' | 'updated_at' | 'created_at'>;

/** Reads a link among these notes, and finds the one that it means. */
export function findLinkedNote<Note extends TitledNote>(
  notes: readonly Note[],
  link: string,
): WikiLink & { readonly note?: Note } {
  const read = parseWikiLinkTarget(link, (title) => findWikiTarget(notes, title) !== undefined);
  return { ...read, note: findWikiTarget(notes, read.target) };
}

/** The note that a wiki link means. Of several with its title, the one that was changed last. */
export function findWikiTarget<Note extends TitledNote>(
  notes: readonly Note[],
  title: string,
): Note | undefined {
  const key = toTitleKey(title);
  let newest: Note | undefined;
  for (const note of notes) {
    if (toTitleKey(note.title) === key && (!newest || lastChange(note) > lastChange(newest))) newest = note;
  }
  return newest;
}

export function isSameTitle(one: string, other: string): boolean {
  return toTitleKey(one) === toTitleKey(other);
}

function lastChange({ updated_at, created_at }: TitledNote): string {
  return updated_at || created_at || '';
}
