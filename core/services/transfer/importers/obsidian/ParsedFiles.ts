import type { NewNote } from '../../../../../common/types/notes/note';

export interface ParsedNote extends NewNote {
  readonly title: string;
  readonly content: string;
}

/** Each file of a vault is read once, though the notes that link to it want to know its title before its turn comes. */
export class ParsedFiles {
  private readonly notes = new Map<string, Promise<ParsedNote>>();
  private readonly titles = new Map<string, string>();

  constructor(private readonly parse: (file: string) => Promise<ParsedNote>) {}

  get(file: string): Promise<ParsedNote> {
    const known = this.notes.get(file);
    if (known) return known;
    const note = this.parse(file);
    this.notes.set(file, note);
    return note;
  }

  /** Nothing for a file that can't be read. */
  async getTitle(file: string): Promise<string | undefined> {
    return (
      this.titles.get(file) ??
      this.get(file).then(
        ({ title }) => title,
        () => undefined,
      )
    );
  }

  /** Once the file has had its turn. All texts of a vault may be more than the memory holds. */
  keepTitle(file: string, title: string): void {
    this.notes.delete(file);
    this.titles.set(file, title);
  }
}
