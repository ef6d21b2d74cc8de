import type { Node, Schema } from '@tiptap/pm/model';
import { DocumentWriter } from './keeping/DocumentWriter';
import { isSameBlock } from './keeping/fingerprint';
import { readSource } from './reading/readSource';

/**
 * A stored text as a document, and the way back. Markdown has many spellings and the editor knows one, so whatever the
 * user didn't touch is stored with the bytes it was loaded with.
 */
export class LoadedMarkdown {
  readonly doc: Node;
  private readonly writer: DocumentWriter;

  constructor(
    schema: Schema,
    readonly text: string,
  ) {
    const source = readSource(schema, text);
    this.doc = schema.node('doc', null, source.nodes.length > 0 ? source.nodes : schema.node('paragraph'));
    this.writer = new DocumentWriter(source);
  }

  /** The Markdown to store for a document that began as this one. */
  write(doc: Node): string {
    return this.isUnedited(doc) ? this.text : this.writer.write(doc.children);
  }

  isUnedited({ children }: Node): boolean {
    const loaded = this.doc.children;
    return (
      children.length === loaded.length && children.every((node, index) => isSameBlock(node, loaded[index]))
    );
  }
}
