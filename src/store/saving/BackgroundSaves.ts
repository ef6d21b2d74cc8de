import type { EditorDraftUpdates, NoteChanges, PageNote } from '../../../common/types/notes/note';
import { notifyFailure } from '../../ui/notify/notify';
import type { SaveQueue } from './SaveQueue';
import { expectSaved, isRefused, SaveRefused } from './saveOutcome';
import type { NoteSource } from './TextBase';
import type { TextVersion, UnsavedText } from './UnsavedText';

type NoteId = PageNote['id'];

interface LeftText {
  readonly notes: NoteSource;
  /** What the note held when the save failed. */
  failedOver?: string;
  isRefused?: boolean;
}

/** Saves the text that note editors leave behind when another note or view takes their place. */
export class BackgroundSaves {
  private readonly left = new Map<UnsavedText, LeftText>();

  constructor(private readonly queue: SaveQueue) {}

  save(text: UnsavedText, notes: NoteSource): Promise<void> {
    const left = { notes };
    this.left.set(text, left);
    return this.enqueue(text, left);
  }

  /** Tells the log and the user of a failure, and offers to try again. */
  saveUnwatched(
    text: UnsavedText,
    notes: NoteSource,
    { logAs, untitled }: { readonly logAs: string; readonly untitled: string },
  ): void {
    const follow = (save: Promise<void>) =>
      void save.catch((error) => {
        console.error(logAs, error);
        const title = text.latest.getUpdates().title || notes.findNote(text.noteId)?.title || untitled;
        notifyFailure(error, `「${title}」的修改没保存上`, () => follow(this.retry(text)));
      });
    follow(this.save(text, notes));
  }

  /** After a failure. Refused once the note has changed. There is nothing to do when an editor has the text again. */
  async retry(text: UnsavedText): Promise<void> {
    const left = this.left.get(text);
    if (left) await this.enqueue(text, left);
  }

  /**
   * For an editor that opens the note: the text that is still on its way there, or could not be saved. The editor shows it
   * in the place of the older one in the note, and its autosave adopts it.
   */
  takeBack(noteId: NoteId): UnsavedText | undefined {
    const texts = [...this.left].filter(
      ([text, left]) => text.noteId === noteId && !text.isSaved() && !isOutdated(text, left),
    );
    const text = texts.at(-1)?.[0];
    if (text) this.left.delete(text);
    return text;
  }

  /** What failed gets another chance before it keeps the page open. The queue remembers what fails again. */
  async retryFailed(): Promise<void> {
    const failed = [...this.left].filter(([, left]) => left.failedOver !== undefined && !left.isRefused);
    await Promise.allSettled(failed.map(([text]) => this.retry(text)));
  }

  private enqueue(text: UnsavedText, left: LeftText): Promise<void> {
    // Taken now: what an editor types meanwhile comes later in the queue, so no version is written after a later one.
    const { latest } = text;
    return this.queue.add(text.noteId, () => this.write(text, latest, left));
  }

  private async write(text: UnsavedText, version: TextVersion, left: LeftText): Promise<void> {
    // The editor's last autosave may have been faster.
    if (!text.isSaved(version)) await this.update(text, version, left);
    // And another editor may have taken the text back, and left it again with more.
    if (text.isSaved()) this.left.delete(text);
  }

  private async update(text: UnsavedText, version: TextVersion, left: LeftText): Promise<void> {
    const { noteId } = text;
    try {
      if (isOutdated(text, left)) throw new SaveRefused(OUTDATED);
      const changes = toChanges(version.getUpdates());
      if (text.base) await text.base.save(left.notes, noteId, changes);
      else expectSaved(await left.notes.updateNote(noteId, changes));
    } catch (error) {
      left.failedOver ??= readText(left.notes.findNote(noteId));
      left.isRefused = isRefused(error);
      throw error;
    }
    await text.markSaved(version);
  }
}

const OUTDATED = '这篇笔记后来又有了新的修改，为避免覆盖没有重试；这段文字会在下次启动时恢复为一篇副本';

/** The unsaved text doesn't know of what was saved after it. */
function isOutdated({ noteId }: UnsavedText, { notes, failedOver }: LeftText): boolean {
  return failedOver !== undefined && failedOver !== readText(notes.findNote(noteId));
}

function readText(note: PageNote | undefined): string {
  return JSON.stringify([note?.title, note?.content, note?.tags]);
}

function toChanges({ content, ...fields }: EditorDraftUpdates): NoteChanges {
  if (content === undefined) return fields;
  // Without a known base, whatever stands in the note is kept as a version.
  return { ...fields, content: typeof content === 'string' ? content : JSON.stringify(content), base: [] };
}
