import { disownPendingSave, registerEditorFlush, trackPendingSave } from './saveBarrier';
import { expectSaved, isRefused } from './saveOutcome';
import { type EditorChange, UnsavedText } from './UnsavedText';

export interface AutoSaveSource {
  /** Saves the present state. An answer that says no, or `cancelled` when it saved nothing, keeps the change pending. */
  readonly save: () => unknown;
  /** Asked at each change, so it only takes hold of the raw text. Nothing when there is no text to lose. */
  readonly readChange: () => EditorChange | null | undefined;
}

interface AutoSavePace {
  /** A save starts after this much quiet. */
  readonly quietMs: number;
  /** And at the latest so long after the first change. */
  readonly longestMs: number;
}

/** Makes few saves of many edits, and keeps a draft of the text until it is saved. */
export class AutoSave {
  private readonly owner = crypto.randomUUID();
  private changes = 0;
  private isPending = false;
  private running?: Promise<void>;
  private text?: UnsavedText;
  /** The last change when the note turned out to be gone. Its text waits in the draft. */
  private refusedChange?: number;
  private quietTimer?: ReturnType<typeof setTimeout>;
  private longestTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly source: AutoSaveSource,
    private readonly pace: AutoSavePace,
  ) {}

  /** Takes part in saving the whole page until the answered function is called. */
  mount(): () => void {
    const unregister = registerEditorFlush(
      () => this.flush(),
      0,
      () => this.running !== undefined || (this.isPending && this.refusedChange !== this.changes),
    );
    return () => {
      unregister();
      this.cancelSave();
    };
  }

  /** For each change. */
  readonly debouncedSave = (): void => {
    this.takeChange();
    this.startTimers();
  };

  /** The user is still at work: a save that is waiting for quiet starts to wait anew. Its longest wait holds. */
  readonly postponeSave = (): void => {
    if (this.longestTimer !== undefined) this.startTimers();
  };

  /** Saves also without a change. */
  readonly saveNow = async (): Promise<void> => {
    this.stopTimers();
    this.takeChange();
    while (this.isPending) await this.save();
  };

  /** The text stays in its draft until a later save of the same note. */
  readonly cancelSave = (): void => {
    this.stopTimers();
    if (!this.isPending) return;
    this.isPending = false;
    this.text?.keep();
    disownPendingSave(this.owner);
  };

  /**
   * Cancels the save and gives the unsaved text away with its draft. Who takes it saves it and marks it so. When nobody
   * does, it becomes a note of its own at the next start, whatever this editor saves later.
   */
  readonly releaseText = (): UnsavedText | undefined => {
    this.cancelSave();
    const { text } = this;
    this.text = undefined;
    return text?.isSaved() ? undefined : text;
  };

  /** Goes on with text that was given away and is now in the editor again. */
  readonly adoptText = (text: UnsavedText): void => {
    this.text = text;
    this.markChanged();
    this.startTimers();
  };

  readonly hasPendingSave = (): boolean => this.isPending;
  readonly isSaving = (): boolean => this.running !== undefined;

  private takeChange(): void {
    this.markChanged();
    const change = this.source.readChange();
    if (!change?.noteId) return;
    if (this.text?.noteId === change.noteId) this.text.replace(change);
    else this.text = new UnsavedText(change);
  }

  private markChanged(): void {
    this.changes += 1;
    this.isPending = true;
  }

  private startTimers(): void {
    const run = () => {
      this.stopTimers();
      if (this.isPending) this.save().catch((error) => console.error('自动保存失败:', error));
    };
    clearTimeout(this.quietTimer);
    this.quietTimer = setTimeout(run, this.pace.quietMs);
    this.longestTimer ??= setTimeout(run, this.pace.longestMs);
  }

  private stopTimers(): void {
    clearTimeout(this.quietTimer);
    clearTimeout(this.longestTimer);
    this.longestTimer = undefined;
  }

  private save(): Promise<void> {
    const save = this.saveAfter(this.running);
    const end = () => {
      if (this.running === save) this.running = undefined;
    };
    this.running = save;
    save.then(end, end);
    trackPendingSave(this.owner, save);
    return save;
  }

  private async saveAfter(previous: Promise<void> | undefined): Promise<void> {
    await previous?.catch(() => undefined); // Its own caller hears of it.
    if (!this.isPending) return;

    const { changes, text } = this;
    const version = text?.latest;
    void text?.stage();
    expectSaved(await this.source.save());
    // A change that came meanwhile is not saved, and its draft is a newer one.
    if (this.changes === changes) this.isPending = false;
    await text?.markSaved(version);
  }

  private async flush(): Promise<void> {
    if (!this.isPending && !this.running) return;
    try {
      await this.saveNow();
    } catch (error) {
      const { changes } = this;
      if (!isRefused(error) || (await this.text?.stage()) === false) throw error;
      // The note is gone. Were this a failure, the window could never close.
      this.refusedChange = changes;
      disownPendingSave(this.owner);
    }
  }
}
