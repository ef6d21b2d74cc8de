import type { SyncDAO } from '../../dao/SyncDAO';
import { takeTurns } from '../../utils/time/takeTurns';
import { readUnsentFiles } from '../unsentWords/UnsentWordsFile';
import { collectReferencedImageNames, isImageReferenced } from './imageReferences';
import { readSomeTexts } from './referencingTexts';

const ROWS_AT_ONCE = 20;

/** Looks in all texts for the names of some pictures, and lets others in: the texts of many years take it many seconds. */
export class ImageSearch {
  private revisions = new Map<number, number>();
  private lastVersion = 0;

  /** Takes the names of the files. */
  constructor(
    private readonly syncDAO: SyncDAO,
    private readonly userDataFolder: string,
    private unnamed: readonly string[],
  ) {}

  async run(): Promise<void> {
    this.revisions = new Map(this.syncDAO.listNoteRevisions());
    await this.readAll('notes');
    // A text that is changed from now on was read already, and becomes a version that is still to come.
    this.lastVersion = await this.readAll('note_versions');
  }

  /**
   * The pictures that no text names, those written since `run` began included. Nothing waits here, so this is true for as
   * long as the caller doesn't wait either.
   */
  finish(): readonly string[] {
    if (this.unnamed.length === 0) return []; // `run` has stopped early.
    const db = this.syncDAO.getDB();
    for (const [note, revision] of this.syncDAO.listNoteRevisions()) {
      if (this.revisions.get(note) !== revision) this.look(readSomeTexts(db, 'notes', note - 1, 1));
    }
    this.look(readSomeTexts(db, 'note_versions', this.lastVersion, -1));
    // Few and short, beside the notes.
    for (const source of ['todos', 'editor_drafts'] as const) this.look(readSomeTexts(db, source, 0, -1));
    this.look(readUnsentFiles(this.userDataFolder).map((text) => ({ text })));
    return this.unnamed;
  }

  /** Answers the last row. */
  private async readAll(source: 'notes' | 'note_versions'): Promise<number> {
    const letOthersIn = takeTurns();
    let last = 0;
    while (this.unnamed.length > 0) {
      const rows = readSomeTexts(this.syncDAO.getDB(), source, last, ROWS_AT_ONCE);
      const end = rows.at(-1);
      if (!end) break;
      this.look(rows);
      last = end.row;
      await letOthersIn();
    }
    return last;
  }

  private look(rows: readonly { readonly text: unknown }[]): void {
    if (rows.length === 0 || this.unnamed.length === 0) return;
    const references = collectReferencedImageNames(rows.map(({ text }) => text));
    this.unnamed = this.unnamed.filter((name) => !isImageReferenced(name, references));
  }
}
