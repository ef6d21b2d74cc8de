import type { EditorDraftUpdates, PageNote } from '../../../common/types/notes/note';
import { findBridge } from '../../api/bridge';
import { registerEditorFlush } from './saveBarrier';
import { expectSaved } from './saveOutcome';
import type { TextBase } from './TextBase';

const STAGING_DELAY_MS = 750;
/** After the save queue: what the queue has saved needs no draft. */
const AFTER_SAVE_QUEUE = 2;

/** What stands in an editor at one moment. */
export interface EditorChange {
  readonly noteId: PageNote['id'];
  /** No part of the draft, which holds only what the note will. */
  readonly base?: TextBase;
  /** May parse the whole text: it is called later, when a draft or a save needs the fields. */
  readonly buildUpdates: () => EditorDraftUpdates;
}

/** The text as it stood after one change. */
export interface TextVersion {
  /** Grows with each change. */
  readonly revision: number;
  /** Builds them once. */
  readonly getUpdates: () => EditorDraftUpdates;
}

/**
 * The text of a note that is not in the note yet, and its draft, which the core keeps in case the program dies. It has one
 * owner at a time: the autosave of an editor, or a background save. Without an owner the draft stays, and the next start
 * makes a note of it.
 */
export class UnsavedText {
  readonly noteId: PageNote['id'];
  readonly base?: TextBase;
  private readonly key: string;
  private version: TextVersion;
  private staged = 0;
  private saved = 0;
  private timer?: ReturnType<typeof setTimeout>;
  private staging = Promise.resolve(true);

  constructor(change: EditorChange) {
    this.noteId = change.noteId;
    this.base = change.base;
    this.key = `${crypto.randomUUID()}:${change.noteId}`;
    this.version = toVersion(change, 1);
    this.stageSoon();
  }

  get latest(): TextVersion {
    return this.version;
  }

  replace(change: EditorChange): void {
    this.version = toVersion(change, this.version.revision + 1);
    this.stageSoon();
  }

  /** Whether the note holds this version or a later one. */
  isSaved(version = this.version): boolean {
    return version.revision <= this.saved;
  }

  /** Answers whether the text is safe. A failure is no reason to stop: the regular save is still to come. */
  stage(): Promise<boolean> {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.staging = this.staging.then(() => this.sendDraft());
    return this.staging;
  }

  /** For text that leaves its editor: the page doesn't close before it stands in the draft or in the note. */
  keep(): void {
    const secure = async () => {
      const isSafe = await this.stage();
      if (isSafe) unregister();
      return isSafe;
    };
    const flush = async () => {
      if (!(await secure())) throw new Error(STAGING_FAILED);
    };
    const unregister = registerEditorFlush(flush, AFTER_SAVE_QUEUE, () => true);
    void secure();
  }

  /** Clears the draft, unless it holds a later version by now. */
  async markSaved({ revision } = this.version): Promise<void> {
    this.saved = Math.max(this.saved, revision);
    await this.staging; // A draft that is still on its way would arrive after its clearing.
    try {
      expectSaved(await findBridge()?.notes?.clearDraft({ key: this.key, revision }));
    } catch (error) {
      console.warn('草稿清理失败，笔记已保存:', error);
    }
  }

  /** The first change starts the clock, so that typing without a pause can't put the draft off. */
  private stageSoon(): void {
    this.timer ??= setTimeout(() => this.stage(), STAGING_DELAY_MS);
  }

  private async sendDraft(): Promise<boolean> {
    const { key, noteId, version } = this;
    const { revision } = version;
    if (revision <= this.staged || this.isSaved(version)) return true;
    try {
      const draft = { key, noteId, revision, updates: version.getUpdates() };
      expectSaved(await findBridge()?.notes?.stageDraft(draft), STAGING_FAILED);
      this.staged = revision;
      return true;
    } catch (error) {
      console.warn('草稿暂存失败，保留正式保存重试:', error);
      return false;
    }
  }
}

const STAGING_FAILED = '草稿暂存失败';

function toVersion({ buildUpdates }: EditorChange, revision: number): TextVersion {
  let updates: EditorDraftUpdates | undefined;
  const getUpdates = () => {
    updates ??= buildUpdates();
    return updates;
  };
  return { revision, getUpdates };
}
