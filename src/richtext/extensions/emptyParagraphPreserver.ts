import { type Editor, Extension } from '@tiptap/core';
import type { Node, ResolvedPos } from '@tiptap/pm/model';
import { type EditorState, Plugin, PluginKey, type Transaction } from '@tiptap/pm/state';
import { ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';

/**
 * Empty paragraphs of the top level hold an invisible filler. The one with the caret holds none, so that "/" and the
 * input rules find the start of the line, and no key is spent on what can't be seen.
 */
export const emptyParagraphPreserver = Extension.create({
  name: 'emptyParagraphPreserver',

  addProseMirrorPlugins: () => [
    new Plugin({ key: new PluginKey('emptyParagraphPreserver'), appendTransaction: placeFillers }),
  ],

  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => deleteFilled(editor, 'before'),
    Delete: ({ editor }) => deleteFilled(editor, 'after'),
  }),
});

function placeFillers(causes: readonly Transaction[], _before: EditorState, state: EditorState) {
  const { doc, selection, storedMarks, tr } = state;
  const gaps: number[] = [];
  doc.forEach((node, position) => {
    if (node.content.size > 0 || node.type.name !== 'paragraph') return;
    // The anchor too: the mouse may still be selecting from there.
    if (position + 1 !== selection.head && position + 1 !== selection.anchor) gaps.push(position + 1);
  });
  for (const gap of gaps.reverse()) tr.insert(gap, state.schema.text(ZERO_WIDTH_SPACE));
  if (selection.empty) {
    for (const filler of findFillers(tr.selection.$head).reverse()) tr.delete(filler, filler + 1);
  }
  if (!tr.docChanged) return null;
  // With an edit it is undone. After a mere click there must be nothing to undo, and still something to redo.
  if (!causes.some(({ docChanged }) => docChanged)) tr.setMeta('addToHistory', false);
  return tr.setStoredMarks(storedMarks).setMeta('preventAutolink', true);
}

/** Also those that came into a line of text when paragraphs were joined. */
function findFillers($caret: ResolvedPos): number[] {
  if ($caret.depth !== 1 || $caret.parent.type.name !== 'paragraph') return [];
  const fillers: number[] = [];
  $caret.parent.forEach(({ text = '', marks }, offset) => {
    if (marks.length > 0) return;
    for (const { index } of text.matchAll(/\u200b/g)) fillers.push($caret.start() + offset + index);
  });
  return fillers;
}

/** Joining would make a plain paragraph of the heading below an empty line. */
function deleteFilled(editor: Editor, side: 'before' | 'after'): boolean {
  const { selection, doc } = editor.state;
  const { empty, $head } = selection;
  const isBefore = side === 'before';
  if (!empty || $head.depth !== 1 || $head.pos !== (isBefore ? $head.start() : $head.end())) return false;
  const neighbour = doc.maybeChild($head.index(0) + (isBefore ? -1 : 1));
  if (!neighbour || !isFilled(neighbour) || $head.parent.content.size === 0) return false;
  const from = isBefore ? $head.before() - neighbour.nodeSize : $head.after();
  editor.view.dispatch(editor.state.tr.delete(from, from + neighbour.nodeSize).scrollIntoView());
  return true;
}

function isFilled({ type, content, textContent }: Node): boolean {
  return type.name === 'paragraph' && content.size === 1 && textContent === ZERO_WIDTH_SPACE;
}
