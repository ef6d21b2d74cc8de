import { fieldsOf } from '../../../common/isRecord';
import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import { formatTags, parseTags } from '../../../common/parseTags';
import { textDigest } from '../../../common/textDigest';
import type { NoteChanges, PageNote } from '../../../common/types/notes/note';
import { notifyInfo } from '../../ui/notify/notify';
import { expectSaved } from './saveOutcome';

/** The notes of a window: those of the store, or the one of a note window. */
export interface NoteSource {
  readonly updateNote: (id: PageNote['id'], changes: NoteChanges) => Promise<unknown>;
  readonly findNote: (id: PageNote['id']) => PageNote | undefined;
}

/** Tags joined by ",". */
interface Filing {
  readonly title?: string;
  readonly tags?: string;
}

/**
 * The stored text from which an editor's working copy went on. Each save names it, so that the core can keep what others
 * have written in its place meanwhile.
 */
export class TextBase {
  /** A rename of links reaches the stored text a moment before or after the editor. */
  private forms: readonly string[];
  private offered?: string;
  /** What the user has turned down. The next save replaces it. */
  private declined?: string;
  private filing: Filing = {};
  /** Those that came while a save was under way. The text that it has sent follows them, too. */
  private lateRenames: LinkRenamer[] | undefined;
  /** The note holds more than the last save has sent: what others have written meanwhile. */
  isJoined = false;

  constructor(text: string) {
    this.forms = [text];
  }

  moveTo(text: string): void {
    this.forms = [text];
    this.declined = undefined;
  }

  /** For a stored text that the editor may hold back. The base moves once that is shown. */
  offer(text: string): void {
    this.offered = text;
  }

  /** Whether the editor has not shown this stored text. */
  isHeldBack(text: string): boolean {
    return text === this.offered && !this.forms.includes(text);
  }

  noteShown(text: string): void {
    if (text === this.offered) this.moveTo(text);
  }

  /** For an offered text that the editor is not to take in. */
  decline(): void {
    this.declined = this.offered;
  }

  /** For the stored title and tags, as far as the editor shows them. */
  noteFiling(filing: Filing): void {
    this.filing = { ...this.filing, ...filing };
  }

  renameLinks(rename: LinkRenamer): void {
    this.lateRenames?.push(rename);
    const renamed = this.forms.map(rename);
    // The last is the present one, also when that has been there before.
    this.forms = [...new Set([...this.forms.filter((text) => !renamed.includes(text)), ...renamed])];
  }

  /** Belongs into the save queue: an earlier save moves the base. */
  async save(
    { updateNote }: Pick<NoteSource, 'updateNote'>,
    id: PageNote['id'],
    changes: NoteChanges,
    failure?: string,
  ): Promise<void> {
    const { content, title, tags } = changes;
    const from = {
      ...(content !== undefined && { content: this.declined ?? this.forms.at(-1) ?? '' }),
      ...(title !== undefined && { title: this.filing.title ?? '' }),
      ...(tags !== undefined && { tags: this.filing.tags ?? '' }),
    };
    const known = [...(content === undefined ? [] : this.forms), from.title, from.tags];
    const base = known.flatMap((text) => (text === undefined ? [] : [textDigest(text)]));
    const renames: LinkRenamer[] = [];
    this.lateRenames = renames;
    const answer = await updateNote(id, { ...changes, base, from }).finally(() => {
      this.lateRenames = undefined;
    });
    expectSaved(answer, failure);
    const { message, data } = fieldsOf(answer);
    if (message) notifyInfo(message);
    const stored = fieldsOf(data).content;
    this.isJoined = content !== undefined && stored !== undefined && stored !== content;
    if (content !== undefined) this.moveTo(content);
    for (const rename of renames) this.renameLinks(rename);
    this.noteFiling({
      ...(title !== undefined && { title }),
      ...(tags !== undefined && { tags: formatTags(parseTags(tags)) }),
    });
  }
}
