import type { Node, Schema } from '@tiptap/pm/model';
import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';

/**
 * The texts that came into an editor whole, one after the other. What the user doesn't touch is spelled as in the one that its
 * document names, which undo and redo bring back with the words.
 */
export class Spellings {
  constructor(
    private readonly schema: Schema,
    public texts: readonly string[],
    private loaded?: LoadedMarkdown,
  ) {}

  /** Answers what is to follow this document as a step. What was undone can't come back after it. */
  add(loaded: LoadedMarkdown, { attrs }: Node): Node {
    const spelling = attrs.spelling + 1;
    this.texts = [...this.texts.slice(0, spelling), loaded.text];
    this.loaded = loaded;
    return this.schema.node('doc', { spelling }, loaded.doc.content);
  }

  rename(change: LinkRenamer): void {
    this.texts = this.texts.map(change);
  }

  write(doc: Node): string {
    const text = this.texts[doc.attrs.spelling] ?? '';
    if (this.loaded?.text !== text) this.loaded = new LoadedMarkdown(this.schema, text);
    return this.loaded.write(doc);
  }
}
