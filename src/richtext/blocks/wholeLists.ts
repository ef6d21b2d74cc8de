import { type Editor, Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import { type EditorState, Plugin, Selection, type Transaction } from '@tiptap/pm/state';
import { canJoin, Mapping } from '@tiptap/pm/transform';
import { isList } from '../bridge/writing/listRules';
import { changedRange, nodesAround } from '../extensions/changedRange';

/** What is taken out of the middle of a list, or from between two, leaves one list whose numbers go on. */
export const wholeLists = Extension.create({
  name: 'wholeLists',
  priority: 1100,
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => editor.commands.undoInputRule() || removeEmptyItem(editor, -1),
    Delete: ({ editor }) => removeEmptyItem(editor, 1),
  }),
  addProseMirrorPlugins: () => [new Plugin({ appendTransaction: joinParted })],
});

/**
 * As a line by itself it would part the list, and draw those below it out of a nested one. The next one would come into it, and
 * get its tick. Only at the ends of a list an item can leave it.
 */
function removeEmptyItem({ state, view }: Editor, side: 1 | -1): boolean {
  const { empty, $from } = state.selection;
  const depth = $from.depth - 1;
  const isEmptyItem = depth > 1 && $from.node(depth).childCount === 1 && $from.parent.content.size === 0;
  const list = isEmptyItem ? $from.node(depth - 1) : undefined;
  if (!empty || !list || !isList(list)) return false;
  const index = $from.index(depth - 1);
  const isNested = depth > 3 && isList($from.node(depth - 3));
  if (index === list.childCount - 1 || (side < 0 && index === 0 && !isNested)) return false;
  const tr = state.tr.delete($from.before(depth), $from.after(depth));
  const caret = Selection.near(tr.doc.resolve($from.before(depth)), side);
  view.dispatch(tr.setSelection(caret).scrollIntoView());
  return true;
}

function joinParted(causes: readonly Transaction[], before: EditorState, { doc, tr }: EditorState) {
  // What is cut may come back to its place.
  const isOwn = causes.every(
    (cause) =>
      !isHistoryTransaction(cause) && !cause.getMeta('preventUpdate') && cause.getMeta('uiEvent') !== 'cut',
  );
  const range = isOwn && doc.content.size < before.doc.content.size && changedRange(before.doc, doc);
  if (!range) return null;
  const change = new Mapping(causes.flatMap(({ mapping }) => mapping.maps)).invert();
  const joints: number[] = [];
  nodesAround(doc, range, (node, position) => {
    const above = doc.resolve(position).nodeBefore;
    if (above && isList(above) && above.type === node.type) {
      // Lists that have touched before are meant to be two.
      const [end, start] = [change.map(position, -1), change.map(position, 1)];
      const isParted = before.doc.resolve(end).nodeBefore?.type === node.type && end < start;
      if (isParted && before.doc.resolve(start).nodeAfter?.type === node.type) joints.push(position);
    }
    return !node.isTextblock;
  });
  for (const joint of joints.reverse()) if (canJoin(tr.doc, joint)) tr.join(joint);
  return tr.docChanged ? tr : null;
}
