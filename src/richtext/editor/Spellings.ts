import type { Editor } from '@tiptap/core';
import { isHistoryTransaction, redoDepth, undoDepth } from '@tiptap/pm/history';
import type { Transaction } from '@tiptap/pm/state';
import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import type { Spelling } from '../../markdown/history/TextHistory';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';

/**
 * The texts that came into an editor whole, one after the other. What the user doesn't touch is spelled as in the last one, and
 * once undo has led back before it, as in the one before.
 */
export class Spellings {
  private present: number;
  private depth: number;

  constructor(
    private readonly editor: Editor,
    private texts: readonly Spelling[],
    private loaded?: LoadedMarkdown,
  ) {
    this.depth = undoDepth(editor.state);
    this.present = this.findLast(this.depth);
  }

  /** All to which steps still lead, for the next editor. */
  get reachable(): readonly Spelling[] {
    return this.texts.slice(this.findLast(0));
  }

  /** One that has just come, as a step. */
  add(loaded: LoadedMarkdown): void {
    this.followEdit();
    this.texts = [...this.texts, { text: loaded.text, undo: this.depth }];
    this.present += 1;
    this.loaded = loaded;
  }

  rename(change: LinkRenamer): void {
    const before = this.texts[this.present]?.text;
    this.texts = this.texts.map(({ text, undo }) => ({ text: change(text), undo }));
    if (this.texts[this.present]?.text !== before) this.loaded = undefined;
  }

  follow(transaction: Transaction): void {
    if (!isHistoryTransaction(transaction)) {
      this.followEdit();
      return;
    }
    const { present } = this;
    this.depth = undoDepth(this.editor.state);
    this.present = this.findLast(this.depth);
    if (this.present !== present) this.loaded = undefined;
  }

  write(): string {
    const { schema, state } = this.editor;
    // Only now: reading a long text takes its time, and undo may lead past it.
    this.loaded ??= new LoadedMarkdown(schema, this.texts[this.present]?.text ?? '');
    return this.loaded.write(state.doc);
  }

  /** What was undone can't come back after it, and the oldest steps are forgotten one day. */
  private followEdit(): void {
    const { state } = this.editor;
    const depth = undoDepth(state);
    // That happens as one more is added.
    const forgotten = depth < this.depth ? this.depth + 1 - depth : 0;
    if (redoDepth(state) === 0) this.texts = this.texts.slice(0, this.present + 1);
    if (forgotten > 0) this.texts = this.texts.map(({ text, undo }) => ({ text, undo: undo - forgotten }));
    this.depth = depth;
  }

  private findLast(depth: number): number {
    return this.texts.findLastIndex(({ undo }) => undo <= depth);
  }
}
