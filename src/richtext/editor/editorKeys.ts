import { type Editor, Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import { type EditorState, Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
import { caretAtEnd } from './carets';
import { undoAboveBaseline } from './undoBaseline';

/** Undo, and the digits that make a heading or a paragraph. */
export const editorKeys = Extension.create({
  name: 'editorKeys',
  priority: 1100,
  addProseMirrorPlugins: () => [
    new Plugin({ appendTransaction: leaveMarks }),
    takeBackEnter(),
    new Plugin({ appendTransaction: leaveCutChapter }),
  ],
  addKeyboardShortcuts() {
    const { editor } = this;
    const outsideCode = (run: () => void) => () => {
      if (editor.isActive('codeBlock')) return false;
      run();
      return true;
    };
    const headings = HEADING_LEVELS.map((level) => [
      `Mod-${level}`,
      outsideCode(() => editor.commands.toggleHeading({ level })),
    ]);
    return {
      // Taken also with nothing to undo: the browser's own undo would change the text behind the editor's back.
      'Mod-z': () => {
        undoAboveBaseline(editor);
        return true;
      },
      // With Caps Lock, the key is named like that of undo.
      'Shift-Mod-z': () => {
        editor.commands.redo();
        return true;
      },
      // The browser would leave a table at the end, or go to its first cell.
      'Mod-End': () => goToEnd(editor),
      'Mod-0': outsideCode(() => editor.commands.setParagraph()),
      ...Object.fromEntries(headings),
    };
  },
});

/** A mark that ends at the caret must not take the next words in when those that undo has taken away were outside it. */
function leaveMarks(
  causes: readonly Transaction[],
  before: EditorState,
  { doc, selection, tr }: EditorState,
) {
  const hasTaken = causes.some(isHistoryTransaction) && doc.content.size < before.doc.content.size;
  const gone = hasTaken && selection.empty ? before.doc.nodeAt(selection.from) : null;
  return gone?.isText
    ? tr.setStoredMarks(selection.$from.marks().filter((mark) => mark.isInSet(gone.marks)))
    : null;
}

/**
 * Backspace right after Enter brings back what stood there, also the levels of the items below. Only an empty line at the end of
 * a list or quote leaves it.
 */
function takeBackEnter(): Plugin {
  let isEntering = false;
  let entered: { readonly before: EditorState; readonly after: EditorState } | undefined;
  return new Plugin({
    props: {
      handleKeyDown: (view, { key }) => {
        const { doc, selection, tr } = view.state;
        const isJustEntered = entered?.after.doc === doc && entered.after.selection.eq(selection);
        isEntering = key === 'Enter' && selection.empty;
        if (key !== 'Backspace' || !entered || !isJustEntered || isLastEmpty(selection)) return false;
        const { before } = entered;
        // In a menu Enter chooses something.
        if (before.doc.textContent !== doc.textContent) return false;
        const from = before.doc.content.findDiffStart(doc.content) ?? 0;
        const ends = before.doc.content.findDiffEnd(doc.content) ?? { a: from, b: from };
        const overlap = Math.max(0, from - Math.min(ends.a, ends.b));
        tr.step(new ReplaceStep(from, ends.b + overlap, before.doc.slice(from, ends.a + overlap)));
        view.dispatch(tr.setSelection(TextSelection.create(tr.doc, before.selection.from)).scrollIntoView());
        return true;
      },
    },
    view: () => ({
      update: ({ state }, before) => {
        if (state.doc === before.doc) return;
        entered = isEntering ? { before, after: state } : undefined;
        isEntering = false;
      },
    }),
  });
}

function isLastEmpty({ $from }: Selection): boolean {
  const isLast = (depth: number) => $from.indexAfter(depth) === $from.node(depth).childCount;
  return (
    $from.parent.content.size === 0 && $from.depth > 1 && isLast($from.depth - 1) && isLast($from.depth - 2)
  );
}

/** The line that is left of a chapter is no heading: its signs would stand in the lists of notes. */
function leaveCutChapter(
  causes: readonly Transaction[],
  { selection: before }: EditorState,
  { selection: { $from }, schema, tr }: EditorState,
) {
  const isCut =
    causes.some((cause) => cause.getMeta('uiEvent') === 'cut') && !before.$from.sameParent(before.$to);
  const isLeft = $from.parent.type.name === 'heading' && $from.parent.content.size === 0;
  return isCut && isLeft ? tr.setNodeMarkup($from.before(), schema.nodes.paragraph) : null;
}

function goToEnd({ state, view }: Editor): boolean {
  const last = Selection.atEnd(state.doc);
  const caret = last instanceof TextSelection ? last : caretAtEnd(state.doc);
  view.dispatch(state.tr.setSelection(caret).scrollIntoView());
  return true;
}
