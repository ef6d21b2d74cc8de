import { type Editor, Extension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import { isImeComposing } from '../../utils/dom/isImeComposing';

/** The key takes the focus out of the text only right after Escape: the way on for whoever has no mouse. */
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
  let leaves = false;
  const stay = () => {
    leaves = false;
  };
  return new Plugin({
    props: {
      handleDOMEvents: {
        keydown: (view, event) => {
          // Kept from every other handler, so that the browser moves the focus. On its way it stops at what can be
          // pressed or scrolled within the text, and goes on from there.
          if (event.key === 'Tab') return leaves || event.target !== view.dom;
          if (event.key !== 'Shift') leaves = event.key === 'Escape' && !isImeComposing(event);
          return false;
        },
        mousedown: stay,
        blur: stay,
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
