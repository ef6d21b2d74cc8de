import { NodeRange } from '@tiptap/pm/model';
import { type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { findWrapping } from '@tiptap/pm/transform';

/** Whole blocks, and a whole list or table where a quote can't hold a part of it. */
export function findQuotable({ $from, $to }: Selection): NodeRange | undefined {
  const quote = $from.doc.type.schema.nodes.blockquote;
  for (let depth = $from.blockRange($to)?.depth ?? -1; quote && depth >= 0; depth--) {
    const range = new NodeRange($from, $to, depth);
    if (findWrapping(range, quote)?.length === 1) return range;
  }
  return undefined;
}

export function wrapInQuote(tr: Transaction, range: NodeRange): void {
  const { blockquote } = tr.doc.type.schema.nodes;
  if (blockquote) tr.wrap(range, [{ type: blockquote }]);
}

/**
 * The tag that makes a callout of a quote stands in its first line. Where that is empty, the `placeholder` is selected there for
 * the next key to replace.
 */
export function wrapInCallout(tr: Transaction, range: NodeRange, type: string, placeholder: string): void {
  const { schema } = tr.doc.type;
  const first = range.parent.child(range.startIndex);
  const isText = first.type.name === 'paragraph';
  const tag = schema.text(`[!${type}] `);
  wrapInQuote(tr, range);
  if (isText) tr.insert(range.start + 2, tag);
  else tr.insert(range.start + 1, schema.node('paragraph', null, tag));
  if (!isText || first.content.size > 0 || !placeholder) return;
  const start = range.start + 2 + tag.nodeSize;
  tr.insertText(placeholder, start);
  if (tr.selection.empty) tr.setSelection(TextSelection.create(tr.doc, start, start + placeholder.length));
}
