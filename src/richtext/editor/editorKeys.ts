import { Extension } from '@tiptap/core';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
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
      'Mod-0': outsideCode(() => editor.commands.setParagraph()),
      ...Object.fromEntries(headings),
    };
  },
});
