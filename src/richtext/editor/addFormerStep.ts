import type { Editor } from '@tiptap/core';
import { history, undo } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import { EditorState } from '@tiptap/pm/state';
import type { Way } from '../../markdown/history/TextHistory';
import { isSameBlock } from '../bridge/keeping/fingerprint';
import { caretNear } from './carets';

const plugin = history();

/** Gives an editor that has nothing left to undo, or to redo, one more step. It leads to a document from before the editor. */
export function addFormerStep({ view, state }: Editor, way: Way, former: Node): void {
  const { key } = plugin.spec;
  if (!key) return;
  const present = state.doc.children;
  const { start, end } = countSameBlocks(present, former.children);
  const goal = state.doc.type.create(state.doc.attrs, [
    ...present.slice(0, start),
    ...former.children.slice(start, former.childCount - end),
    ...present.slice(present.length - end),
  ]);

  const [older, newer] = way === 'undo' ? [goal, state.doc] : [state.doc, goal];
  const changeEnd = older.content.findDiffEnd(newer.content)?.a ?? 0;
  // The step is taken apart from the editor, which keeps its own steps in the other direction.
  let apart = EditorState.create({ doc: older, selection: caretNear(older, changeEnd), plugins: [plugin] });
  const from = sizeOf(older.children.slice(0, start));
  const to = sizeOf(older.children.slice(0, older.childCount - end));
  apart = apart.apply(apart.tr.replaceWith(from, to, newer.children.slice(start, newer.childCount - end)));
  if (way === 'redo') {
    undo(apart, (tr) => {
      apart = apart.apply(tr);
    });
  }
  const { done, undone } = key.getState(apart);
  const historyState = { ...key.getState(state), ...(way === 'undo' ? { done } : { undone }) };
  view.dispatch(state.tr.setMeta(key, { redo: way === 'redo', historyState }));
}

/** At the beginning and at the end. */
function countSameBlocks(some: readonly Node[], others: readonly Node[]) {
  const shorter = Math.min(some.length, others.length);
  const isSame = (index: number) => {
    const node = some.at(index);
    return node !== undefined && isSameBlock(node, others.at(index));
  };
  let start = 0;
  while (start < shorter && isSame(start)) start += 1;
  let end = 0;
  while (end < shorter - start && isSame(-1 - end)) end += 1;
  return { start, end };
}

function sizeOf(nodes: readonly Node[]): number {
  return nodes.reduce((sum, node) => sum + node.nodeSize, 0);
}
