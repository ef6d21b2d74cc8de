import { type Editor, Extension } from '@tiptap/core';
import { Selection, TextSelection } from '@tiptap/pm/state';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
import { caretAtEnd } from './carets';
import { redoStep, undoAboveBaseline } from './undoBaseline';

/** Undo, and the digits that make a heading or a paragraph. */
export const editorKeys = Extension.create({
  name: 'editorKeys',
  priority: 1100,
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
      'Mod-y': () => redoStep(editor),
      'Shift-Mod-z': () => redoStep(editor),
      // The browser would leave a table at the end, or go to its first cell.
      'Mod-End': () => goToEnd(editor),
      'Mod-0': outsideCode(() => editor.commands.setParagraph()),
      ...Object.fromEntries(headings),
    };
  },
});

function goToEnd({ state, view }: Editor): boolean {
  const last = Selection.atEnd(state.doc);
  const caret = last instanceof TextSelection ? last : caretAtEnd(state.doc);
  view.dispatch(state.tr.setSelection(caret).scrollIntoView());
  return true;
}
