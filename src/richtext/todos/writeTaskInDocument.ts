import type { Editor } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import type { LinkRename } from '../../../common/markdown/renameLinks';
import { followTodo, type TaskChange, type TaskState } from '../../../common/markdown/taskLines';
import { byReference, findLinkedItems, type LinkedItem } from './linkedItems';

/** Lets the lines of a todo follow it. The caret stays, and undo doesn't lead back over it. */
export function writeTaskInDocument({ view, state }: Editor, change: TaskChange, isSilent: boolean): void {
  const { tr, schema } = state;
  for (const item of findLinkedItems(state.doc).reverse()) {
    if (item.reference !== change.reference) continue;
    const line = readLine(item);
    const { name, isDone } = followTodo(line, change);
    if (isDone !== line.isDone) tr.setNodeAttribute(item.position, 'checked', isDone);
    if (name !== line.name) replaceLetters(tr, item, schema.text(name));
  }
  if (!tr.docChanged) return;
  const quiet = tr.setMeta('addToHistory', false).setMeta('preventAutolink', true);
  view.dispatch(quiet.setMeta('preventUpdate', isSilent));
}

/** Undo brings a whole block back as it was, also where its todos have changed since. A tick of the user's own is undone. */
export function followTodosAgain(
  editor: Editor,
  { before, doc, mapping }: Transaction,
  changes: readonly LinkRename[],
): void {
  const back = mapping.invert();
  const isRegained = ({ position }: LinkedItem) => back.mapResult(position + 1, -1).deleted;
  const regained = byReference(findLinkedItems(doc).filter(isRegained));
  const former = byReference(findLinkedItems(before));
  for (const change of changes) {
    const item = 'reference' in change && regained.has(change.reference) && former.get(change.reference);
    if (!item) continue;
    const line = readLine(item);
    const { name, isDone } = followTodo(line, change);
    // Otherwise something else has been written there since.
    if (name === line.name && isDone === line.isDone) writeTaskInDocument(editor, change, false);
  }
}

function readLine({ text, node }: LinkedItem): TaskState {
  return { name: text, isDone: node.attrs.checked === true };
}

/** What stays is not touched, or undo could no longer take back what the user has typed there. */
function replaceLetters(tr: Transaction, { position, node }: LinkedItem, text: Node): void {
  const line = node.child(0).content;
  const next = Fragment.from(text);
  const from = line.findDiffStart(next);
  const ends = line.findDiffEnd(next);
  if (from === null || !ends) return;
  // Where letters repeat, the search from the end runs past the one from the start.
  const overlap = Math.max(0, from - Math.min(ends.a, ends.b));
  const start = position + 2;
  tr.replaceWith(start + from, start + ends.a + overlap, next.cut(from, ends.b + overlap));
}
