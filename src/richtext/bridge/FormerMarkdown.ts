import type { Node, Schema } from '@tiptap/pm/model';
import { LoadedMarkdown } from './LoadedMarkdown';

/** A text to which undo may lead. Few ever come back, and reading a long one takes its time. */
export class FormerMarkdown {
  private loaded?: LoadedMarkdown;

  constructor(
    private readonly schema: Schema,
    readonly text: string,
  ) {}

  isUnedited(doc: Node): boolean {
    this.loaded ??= new LoadedMarkdown(this.schema, this.text);
    return this.loaded.isUnedited(doc);
  }
}
