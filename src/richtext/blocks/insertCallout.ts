import type { Editor } from '@tiptap/core';
import { Fragment, type Node, NodeRange } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { findWrapping } from '@tiptap/pm/transform';

/** Makes a callout at the selection. What is selected goes into it. */
export function insertCallout(editor: Editor, type = 'note'): boolean {
  const tag = editor.schema.text(`[!${type}] `);
  const { empty, $from, $to } = editor.state.selection;
  const isInLine = $from.sameParent($to) && $from.parent.inlineContent && !$from.parent.type.spec.code;
  return editor
    .chain()
    .focus()
    .command(({ tr }) => (empty || isInLine ? replaceText(tr, tag) : wrapBlocks(tr, tag)))
    .scrollIntoView()
    .run();
}

function replaceText(tr: Transaction, tag: Node): boolean {
  const { schema } = tag.type;
  const { from, to } = tr.selection;
  const line = schema.node('paragraph', null, Fragment.from(tag).append(tr.doc.slice(from, to).content));
  tr.replaceRangeWith(from, to, schema.node('blockquote', null, line));
  // Where it has landed depends on what had to be split or left for it.
  tr.doc.descendants((node, position) => {
    if (node === line) tr.setSelection(TextSelection.create(tr.doc, position + line.nodeSize - 1));
    return !node.isTextblock;
  });
  return true;
}

/** Whole blocks, and a whole list or table where a quote can't hold a part of it. */
function wrapBlocks(tr: Transaction, tag: Node): boolean {
  const { schema } = tag.type;
  const { $from, $to } = tr.selection;
  const quote = schema.nodes.blockquote;
  for (let depth = $from.blockRange($to)?.depth ?? 0; quote && depth >= 0; depth--) {
    const range = new NodeRange($from, $to, depth);
    const wrapping = findWrapping(range, quote);
    if (wrapping?.length !== 1) continue;
    tr.wrap(range, wrapping);
    if (range.parent.child(range.startIndex).type.name === 'paragraph') tr.insert(range.start + 2, tag);
    else tr.insert(range.start + 1, schema.node('paragraph', null, tag));
    return true;
  }
  return false;
}
