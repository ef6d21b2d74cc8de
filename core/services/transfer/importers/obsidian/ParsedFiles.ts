import type { ArrivingNote } from '../../../notes/importNotes';

export interface ParsedNote extends ArrivingNote {
  readonly title: string;
  readonly content: string;
  readonly sync_id: string;
  /** The file of the whiteboard that the note stands for. */
  readonly drawing?: string;
}

/** What others that link to a note need to know of it. */
export type LinkedNote = Pick<ParsedNote, 'title' | 'sync_id' | 'drawing'>;

/** Each file of a vault is read once, though the notes that link to it want to know its title before its turn comes. */
export class ParsedFiles {
  private readonly notes = new Map<string, Promise<ParsedNote>>();
  private readonly known = new Map<string, LinkedNote>();

  constructor(private readonly parse: (file: string) => Promise<ParsedNote>) {}

  get(file: string): Promise<ParsedNote> {
    const known = this.notes.get(file);
    if (known) return known;
    const note = this.parse(file);
    this.notes.set(file, note);
    return note;
  }

  /** Nothing for a file that can't be read. */
  async getLinked(file: string): Promise<LinkedNote | undefined> {
    return this.known.get(file) ?? this.get(file).catch(() => undefined);
  }

  /** Once the file has had its turn. All texts of a vault may be more than the memory holds. */
  forgetText(file: string, { title, sync_id, drawing }: ParsedNote): void {
    this.notes.delete(file);
    this.known.set(file, { title, sync_id, drawing });
  }
}
