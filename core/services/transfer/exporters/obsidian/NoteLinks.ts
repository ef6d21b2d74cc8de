import path from 'node:path';
import { fieldsOf } from '../../../../../common/isRecord';
import { BOARD_LABEL, parseNoteAddress } from '../../../../../common/markdown/noteAddresses';
import {
  createTitleLookup,
  replaceWikiLinks,
  splitWikiLink,
  toTitleKey,
  writeWikiTargetInTable,
} from '../../../../../common/markdown/wikiLinks';
import type { NoteRecord } from '../../../../../common/types/notes/note';
import { toTitle } from '../../outsideCode';
import { changeLinks } from '../../wikiLinks';
import { LINK, readDestination } from './links';

export interface PlacedNote extends Pick<NoteRecord, 'sync_id' | 'title' | 'updated_at'> {
  /** Below the vault, without extension. */
  readonly place: string;
  /** Its file stands for a drawing. */
  readonly isBoard: boolean;
}

interface LinkedNote extends PlacedNote {
  /** As links call its file. */
  readonly name: string;
}

/**
 * Makes links name files, as readers of a vault look for them. A title can hold what no file name can: that of "3/5" is
 * "3-5".
 */
export class NoteLinks {
  /** By the key of the title. */
  private readonly names = new Map<string, string>();
  private readonly byId = new Map<string, LinkedNote>();
  private readonly isTitle;

  constructor(notes: readonly PlacedNote[]) {
    const stems = new Set<string>();
    const repeated = new Set<string>();
    for (const { place } of notes) (stems.has(stemOf(place)) ? repeated : stems).add(stemOf(place));
    // As in the program, the note that was changed last is meant.
    for (const note of notes.toSorted((a, b) => (a.updated_at < b.updated_at ? -1 : 1))) {
      const { sync_id, title, place } = note;
      const name = repeated.has(stemOf(place)) ? place : path.posix.basename(place);
      this.names.set(toTitleKey(title), name);
      this.byId.set(sync_id, { ...note, name });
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

  /**
   * Does so for links that name a note by its id: other programs don't know it, and the note has another one when it comes back.
   * `write` makes links of another form.
   */
  idsToFiles(text: string, write?: (place: string, label: string) => string): string {
    return changeLinks(text, (piece, bar) =>
      piece.replace(LINK, (link, written: string, destination: string) => {
        const address = parseNoteAddress(readDestination(destination));
        const note = this.byId.get(address?.reference ?? '');
        const isShown = address?.kind === 'whiteboard';
        if (!note || (isShown && !note.isBoard)) return link;
        if (write) return write(note.place, isShown ? BOARD_LABEL : written);
        if (isShown) return `![[${note.name}]]`;
        const label = toTitle(written);
        return `[[${note.name}${label === note.name ? '' : bar + writeWikiTargetInTable(label)}]]`;
      }),
    );
  }

  /** Whatever is drawn keeps its link, beside which it gets the name of the file. */
  nameFile(element: unknown): unknown {
    const { link, customData } = fieldsOf(element);
    const note = this.byId.get(parseNoteAddress(link)?.reference ?? '');
    return note
      ? { ...fieldsOf(element), customData: { ...fieldsOf(customData), file: note.name } }
      : element;
  }
}

/** Most disks take two names for one that differ in their case only. */
function stemOf(place: string): string {
  return path.posix.basename(place).toLowerCase();
}
