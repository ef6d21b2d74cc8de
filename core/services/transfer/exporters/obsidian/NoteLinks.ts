import path from 'node:path';
import {
  createTitleLookup,
  replaceWikiLinks,
  splitWikiLink,
  toTitleKey,
  writeWikiTargetInTable,
} from '../../../../../common/markdown/wikiLinks';
import type { NoteRecord } from '../../../../../common/types/notes/note';
import { changeLinks } from '../../wikiLinks';

export interface PlacedNote extends Pick<NoteRecord, 'title' | 'updated_at'> {
  /** Below the vault, without extension. */
  readonly place: string;
}

/**
 * Makes links name files, as readers of a vault look for them. A title can hold what no file name can: that of "3/5" is
 * "3-5".
 */
export class NoteLinks {
  /** By the key of the title. */
  private readonly names = new Map<string, string>();
  private readonly isTitle;

  constructor(notes: readonly PlacedNote[]) {
    const stems = new Set<string>();
    const repeated = new Set<string>();
    for (const { place } of notes) (stems.has(stemOf(place)) ? repeated : stems).add(stemOf(place));
    // As in the program, the note that was changed last is meant.
    for (const { title, place } of notes.toSorted((a, b) => (a.updated_at < b.updated_at ? -1 : 1))) {
      this.names.set(toTitleKey(title), repeated.has(stemOf(place)) ? place : path.posix.basename(place));
    }
    this.isTitle = createTitleLookup(notes.map(({ title }) => title));
  }

  toFiles(text: string): string {
    return changeLinks(text, (piece, bar) =>
      replaceWikiLinks(piece, (inner) => {
        const { target, details } = splitWikiLink(inner, this.isTitle);
        const name = target && this.names.get(toTitleKey(target));
        if (!name || name === target) return `[[${inner}]]`;
        return `[[${name}${details}${details.includes('|') ? '' : bar + writeWikiTargetInTable(target)}]]`;
      }),
    );
  }
}

/** Most disks take two names for one that differ in their case only. */
function stemOf(place: string): string {
  return path.posix.basename(place).toLowerCase();
}
