import type { Editor, Range } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Fragment, type Node, Slice } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { caretNear } from '../editor/carets';
import { hiddenLength } from '../extensions/calloutDecoration';
import { copySlice } from '../menus/copySlice';

/** In the order of the document, as the keys copy them. */
export function copyBlocks({ view, state }: Editor, blocks: readonly Range[]): Promise<void> {
  const nodes = inOrder(blocks).flatMap((block) => readBlocks(state.doc, block).content);
  return copySlice(view, new Slice(Fragment.fromArray(nodes), 0, 0));
}

/** Each copy comes right after its block. */
export function duplicateBlocks(editor: Editor, blocks: readonly Range[]): boolean {
  const [first] = inOrder(blocks);
  if (!first) return false;
  const { tr, doc } = editor.state;
  // From the last, so that the positions of the others hold.
  for (const block of inOrder(blocks).reverse()) tr.insert(block.to, readBlocks(doc, block));
  return commitBlocks(editor, tr, first.to);
}

/** Without any block left, the document holds one empty paragraph. */
export function deleteBlocks(editor: Editor, blocks: readonly Range[]): boolean {
  const [first] = inOrder(blocks);
  if (!first) return false;
  const { tr, doc, schema } = editor.state;
  if (blocks.length >= doc.childCount) tr.replaceWith(0, doc.content.size, schema.node('paragraph'));
  else for (const { from, to } of inOrder(blocks).reverse()) tr.delete(from, to);
  return commitBlocks(editor, tr, first.from);
}

/** As an undo step of its own. The caret goes to the change: the view follows it, and it may have stood pages away. */
export function commitBlocks({ view }: Editor, tr: Transaction, changedAt: number): true {
  view.focus();
  view.dispatch(closeHistory(tr).setSelection(caretNear(tr.doc, changedAt)).scrollIntoView());
  return true;
}

/** The first line of a callout comes without the tag, which would stand among its words. */
function readBlocks(doc: Node, { from, to }: Range): Fragment {
  const { content } = doc.slice(from, to);
  const hidden = hiddenLength(doc.resolve(from + 1));
  return hidden > 0 && content.firstChild ? content.replaceChild(0, content.firstChild.cut(hidden)) : content;
}

function inOrder(blocks: readonly Range[]): Range[] {
  return blocks.toSorted((one, other) => one.from - other.from);
}
