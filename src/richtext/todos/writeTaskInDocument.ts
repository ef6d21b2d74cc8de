import type { Editor } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { followTodo, type TaskChange } from '../../../common/markdown/taskLines';
import { findLinkedItems, type LinkedItem } from './linkedItems';

/** Lets the lines of a todo follow it. The caret stays, and undo doesn't lead back over it. */
export function writeTaskInDocument({ view, state }: Editor, change: TaskChange, isSilent: boolean): void {
  const { tr, schema } = state;
  for (const item of findLinkedItems(state.doc).reverse()) {
    if (item.reference !== change.reference) continue;
    const line = { name: item.text, isDone: item.node.attrs.checked === true };
    const { name, isDone } = followTodo(line, change);
    if (isDone !== line.isDone) tr.setNodeAttribute(item.position, 'checked', isDone);
    if (name !== line.name) replaceLetters(tr, item, schema.text(name));
  }
  if (!tr.docChanged) return;
  const quiet = tr.setMeta('addToHistory', false).setMeta('preventAutolink', true);
  view.dispatch(quiet.setMeta('preventUpdate', isSilent));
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
