import { type Editor, Extension } from '@tiptap/core';

/** Outside tables the key never takes the focus out of the text. */
export const editorTabIndent = Extension.create({
  name: 'editorTabIndent',
  priority: 1100,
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

/** The innermost: in a bullet below a task it is the bullet that moves. */
function findItemType({ state }: Editor): string | undefined {
  const { $from } = state.selection;
  for (let depth = $from.depth; depth > 0; depth--) {
    const { name } = $from.node(depth).type;
    if (name === 'taskItem' || name === 'listItem') return name;
  }
  return undefined;
}
