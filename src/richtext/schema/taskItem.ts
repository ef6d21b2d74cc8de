import { TaskItem } from '@tiptap/extension-list';
import type { Node } from '@tiptap/pm/model';
import { ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';
import { htmlAttribute } from './attributes';
import { plainText } from './plainText';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    linkedTask: {
      /** Makes an ordinary task of the linked one at the position. The todo stays. */
      unlinkTask: (position: number) => ReturnType;
    };
  }
}

/** `todoRef` names the todo that a task is linked to. */
export const NoteTaskItem = TaskItem.extend({
  addAttributes() {
    const { todoRef } = htmlAttribute('todoRef', 'data-todo-ref', null);
    return { ...this.parent?.(), todoRef: { ...todoRef, keepOnSplit: false } };
  },

  addCommands: () => ({
    unlinkTask:
      (position) =>
      ({ tr, dispatch }) => {
        const item = position >= 0 && position < tr.doc.content.size ? tr.doc.nodeAt(position) : null;
        if (item?.type.name !== 'taskItem' || !item.attrs.todoRef) return false;
        if (dispatch) tr.setNodeAttribute(position, 'todoRef', null);
        return true;
      },
  }),
}).configure({ nested: true });

/** What a task says, without the lists below it. */
export function taskItemText({ firstChild }: Node): string {
  return firstChild ? plainText(firstChild.content).replaceAll(ZERO_WIDTH_SPACE, '').trim() : '';
}
