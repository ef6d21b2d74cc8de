import type { Node } from '@tiptap/pm/model';
import { normalizeEditorMarkdown } from '../../../markdown/normalise/normalizeEditorMarkdown';
import type { References } from '../reading/parser';
import { BlockWriter } from '../writing/BlockWriter';
import { isAlwaysWritten } from './UntouchedBlocks';

/** Remembers the written form of each top-level block, so that a save costs only what changed since the last. */
export class WrittenForms {
  private readonly known = new WeakMap<Node, { sign: string; labels: string; text: string }>();

  /** Which brackets need a backslash depends on the labels that the note defines. */
  within(references: References): (node: Node, sign: string) => string {
    const writer = new BlockWriter(references);
    const labels = Object.keys(references).join('\n');
    return (node, sign) => {
      const known = this.known.get(node);
      if (known?.sign === sign && known.labels === labels) return known.text;
      const text = normalizeEditorMarkdown(writer.write(node, sign));
      if (!isAlwaysWritten(node)) this.known.set(node, { sign, labels, text });
      return text;
    };
  }
}
