import { type Editor, Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import { TabAfterEscape } from '../../utils/dom/TabAfterEscape';

/** The key takes the focus out of the text only right after Escape. */
export const editorTabIndent = Extension.create({
  name: 'editorTabIndent',
  priority: 1100,
  addProseMirrorPlugins: () => [leaveAfterEscape()],
  addKeyboardShortcuts: () => ({
    Tab: ({ editor }) => {
      if (editor.isActive('table')) return false;
      const item = findItemType(editor);
      if (item) editor.commands.sinkListItem(item);
      else editor.view.dispatch(editor.state.tr.insertText('  ').scrollIntoView());
      return true;
    },
    'Shift-Tab': ({ editor }) => {
      if (editor.isActive('table')) return false;
      const item = findItemType(editor);
      if (item) editor.commands.liftListItem(item);
      return true;
    },
  }),
});

function leaveAfterEscape(): Plugin {
  const { takes, forget } = new TabAfterEscape();
  return new Plugin({
    props: {
      handleDOMEvents: {
        // Kept from every other handler, so that the browser moves the focus. On its way it stops at what can be
        // pressed or scrolled within the text, and goes on from there.
        keydown: (view, event) => takes(event) || (event.key === 'Tab' && event.target !== view.dom),
        mousedown: forget,
        blur: forget,
      },
    },
  });
}

/** The innermost: in a bullet below a task it is the bullet that moves. */
function findItemType({ state }: Editor): string | undefined {
  const { $from } = state.selection;
  for (let depth = $from.depth; depth > 0; depth--) {
    const { name } = $from.node(depth).type;
    if (name === 'taskItem' || name === 'listItem') return name;
  }
  return undefined;
}
