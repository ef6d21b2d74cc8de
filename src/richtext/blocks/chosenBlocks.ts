import type { Editor, Range } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Transaction } from '@tiptap/pm/state';
import { caretNear } from '../editor/carets';
import { copyText } from '../menus/copyText';
import { plainText } from '../schema/plainText';

/** Their texts in the order of the document, with a blank line between them. */
export function copyBlocks({ state }: Editor, blocks: readonly Range[]): Promise<void> {
  const texts = inOrder(blocks).map(({ from, to }) => plainText(state.doc.slice(from, to).content).trim());
  return copyText(texts.filter(Boolean).join('\n\n'));
}

/** Each copy comes right after its block. */
export function duplicateBlocks(editor: Editor, blocks: readonly Range[]): boolean {
  const [first] = inOrder(blocks);
  if (!first) return false;
  const { tr, doc } = editor.state;
  // From the last, so that the positions of the others hold.
  for (const { from, to } of inOrder(blocks).reverse()) tr.insert(to, doc.slice(from, to).content);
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

function inOrder(blocks: readonly Range[]): Range[] {
  return blocks.toSorted((one, other) => one.from - other.from);
}
