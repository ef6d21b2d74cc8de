import { type Editor, Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import { type EditorState, Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
import { isInTask } from '../schema/taskItem';
import { caretAtEnd } from './carets';
import { selectWholeLines } from './selectWholeLines';
import { takeBackEnter } from './takeBackEnter';
import { typeOverLines } from './typeOverLines';
import { undoAboveBaseline } from './undoBaseline';

/** Undo, and the digits that make a heading or a paragraph. */
export const editorKeys = Extension.create({
  name: 'editorKeys',
  priority: 1100,
  addProseMirrorPlugins: () => [
    new Plugin({ appendTransaction: leaveMarks }),
    takeBackEnter(),
    typeOverLines(),
    selectWholeLines(),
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
      'Shift-Mod-End': () => selectToEnd(editor),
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

/** Where the last line is a task, what stands beside its words keeps the browser from selecting anything. */
function selectToEnd({ state, view }: Editor): boolean {
  const { $head } = Selection.atEnd(state.doc);
  if (!isInTask($head)) return false;
  const selection = TextSelection.between(state.selection.$anchor, $head);
  view.dispatch(state.tr.setSelection(selection).scrollIntoView());
  return true;
}
