import type { NoteRecord } from '../../../../common/types/notes/note';
import { contentHash } from './noteEdits';

type NoteText = Pick<NoteRecord, 'id' | 'content'>;

/** The texts of notes as the model of one conversation knows them. */
export class KnownNotes {
  private readonly hashes = new Map<number, Set<string>>();

  /** It has been given this text, if only a part. */
  read({ id, content }: NoteText): void {
    this.hashes.set(id, new Set([contentHash(content)]));
  }

  /** It proposes this text itself, which so needs no reading once the user has agreed. */
  propose({ id, content }: NoteText): void {
    this.hashes.get(id)?.add(contentHash(content));
  }

  /** Whether the note has changed since the model got it. A note that it never got counts as unchanged. */
  isOutdated({ id, content }: NoteText): boolean {
    return this.hashes.get(id)?.has(contentHash(content)) === false;
  }
}
