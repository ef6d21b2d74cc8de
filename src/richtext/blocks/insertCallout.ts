import type { Editor } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { isInCell } from '../schema/cells';

/** Makes a callout at the selection. What is selected goes into it. */
export function insertCallout(editor: Editor, type = 'note'): boolean {
  const { empty, $from, $to } = editor.state.selection;
  const isInLine = $from.sameParent($to) && $from.parent.inlineContent && !$from.parent.type.spec.code;
  // A cell holds none: it comes behind the table, and the words of the cell stay there.
  const chain = empty ? editor.chain().focus().leaveTable() : editor.chain().focus();
  const isText = empty || (isInLine && !isInCell($from));
  return (
    isText
      ? chain.command(({ tr }) => replaceText(tr, editor.schema.text(`[!${type}] `)))
      : chain.wrapInCallout(type)
  )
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
