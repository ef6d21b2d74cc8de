import { mergeAttributes, Node } from '@tiptap/core';
import { ReactNodeViewRenderer } from '@tiptap/react';
import type { TodoReferenceKind } from '../../markdown/dialect/todoEmbed';
import { htmlAttribute } from '../schema/attributes';
import { TodoListEmbedView } from './TodoListEmbedView';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    todoListEmbed: {
      /** Asks for the dialog in which a todo or a list of todos is chosen for the selection's place. */
      requestTodoReference: (kind?: TodoReferenceKind) => ReturnType;
    };
  }
  interface EditorEvents {
    'todo-reference-request': { readonly kind: TodoReferenceKind };
  }
}

/** A live list of todos. `reference` is its scope. */
export const TodoListEmbed = Node.create({
  name: 'todoListEmbed',
  priority: 1000,
  group: 'block',
  atom: true,
  draggable: true,
  addAttributes: () => ({
    ...htmlAttribute('reference', 'data-reference'),
    ...htmlAttribute('title', 'data-title', '待办'),
  }),
  parseHTML: () => [{ tag: 'div[data-type="todoListEmbed"][data-reference]' }],
  renderHTML: ({ HTMLAttributes }) => [
    'div',
    mergeAttributes(HTMLAttributes, { 'data-type': 'todoListEmbed' }),
  ],
  addNodeView: () =>
    ReactNodeViewRenderer(TodoListEmbedView, { stopEvent: ({ event }) => isForControl(event) }),
  addCommands: () => ({
    requestTodoReference:
      (kind = 'single') =>
      ({ editor, dispatch }) => {
        if (dispatch) editor.emit('todo-reference-request', { kind });
        return true;
      },
  }),
});

/** A click that also selected the card would let Backspace take it away. */
function isForControl({ target }: Event): boolean {
  return target instanceof Element && target.closest('button, label, form, [role="list"]') !== null;
}
