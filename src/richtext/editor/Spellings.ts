import type { Node, Schema } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';
import { SpellingStep } from './SpellingStep';

/**
 * The texts that came into an editor whole, one after the other. What the user doesn't touch is spelled as in the last one, and
 * once undo has led back before it, as in the one before.
 */
export class Spellings {
  constructor(
    private readonly schema: Schema,
    public texts: readonly string[],
    public present: number,
    private loaded?: LoadedMarkdown,
  ) {}

  /** Answers what is to come with it as one step. What was undone can't come back after it. */
  add(loaded: LoadedMarkdown): SpellingStep {
    const step = new SpellingStep(this.present, this.present + 1);
    this.texts = [...this.texts.slice(0, step.after), loaded.text];
    this.present = step.after;
    this.loaded = loaded;
    return step;
  }

  rename(change: LinkRenamer): void {
    this.texts = this.texts.map(change);
  }

  /** Answers whether undo or redo has led to another one. */
  follow({ steps }: Transaction): boolean {
    const step = steps.find((one) => one instanceof SpellingStep);
    this.present = step?.after ?? this.present;
    return step !== undefined;
  }

  write(doc: Node): string {
    const text = this.texts[this.present] ?? '';
    // Only now: reading a long text takes its time, and undo may lead past it.
    if (this.loaded?.text !== text) this.loaded = new LoadedMarkdown(this.schema, text);
    return this.loaded.write(doc);
  }
}
