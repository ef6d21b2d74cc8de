import { isRecord } from '../../../common/isRecord';
import { textDigest } from '../../../common/textDigest';
import type { NoteChanges, PageNote } from '../../../common/types/notes/note';
import { notifyInfo } from '../../ui/notify/notify';
import type { LinkRenamer } from '../main/notes/renameLinks';
import type { NoteSource } from './BackgroundSaves';
import { expectSaved } from './saveOutcome';

/**
 * The stored text from which an editor's working copy went on. Each save names it, so that the core can keep what others
 * have written in its place meanwhile.
 */
export class TextBase {
  /** A rename of links reaches the stored text a moment before or after the editor. */
  private forms: readonly string[];
  private offered?: string;

  constructor(text: string) {
    this.forms = [text];
  }

  moveTo(text: string): void {
    this.forms = [text];
  }

  /** For a stored text that the editor may hold back. The base moves once that is shown. */
  offer(text: string): void {
    this.offered = text;
  }

  noteShown(text: string): void {
    if (text === this.offered) this.moveTo(text);
  }

  renameLinks(rename: LinkRenamer): void {
    this.forms = [...new Set([...this.forms, ...this.forms.map(rename)])];
  }

  /** Belongs into the save queue: an earlier save moves the base. */
  async save(
    { updateNote }: Pick<NoteSource, 'updateNote'>,
    id: PageNote['id'],
    changes: NoteChanges,
    failure?: string,
  ): Promise<void> {
    const { content } = changes;
    const named = content === undefined ? changes : { ...changes, base: this.forms.map(textDigest) };
    const answer = await updateNote(id, named);
    expectSaved(answer, failure);
    if (isRecord(answer) && answer.message) notifyInfo(answer.message);
    if (content !== undefined) this.moveTo(content);
  }
}
