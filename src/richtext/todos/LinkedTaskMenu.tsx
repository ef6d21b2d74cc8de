import type { Editor } from '@tiptap/core';
import { useEffect } from 'react';
import { type ContextMenuItem, ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { requestOpenTodo } from '../../utils/todos/todoEvents';
import { findLinkedItems } from './linkedItems';
import type { LinkedTaskMenuRequest } from './TaskItemView';

/** What the badge of a linked task opens. */
export function LinkedTaskMenu({ editor }: { readonly editor: Editor }) {
  const [menu, open] = useContextMenu();
  useEffect(() => {
    const answer = (request: LinkedTaskMenuRequest) => open(request, listItems(editor, request));
    editor.on('linked-task-menu', answer);
    return () => void editor.off('linked-task-menu', answer);
  }, [editor, open]);
  return <ItemContextMenu {...menu} />;
}

function listItems(editor: Editor, request: LinkedTaskMenuRequest): ContextMenuItem[] {
  const { todo } = request;
  return [
    { label: '打开待办详情', hidden: !todo, onClick: () => todo && requestOpenTodo(todo) },
    {
      label: todo ? '取消关联（待办保留）' : '变回普通任务',
      hidden: !editor.isEditable,
      onClick: () => unlink(editor, request),
    },
  ];
}

function unlink(editor: Editor, { pos, reference, todo }: LinkedTaskMenuRequest): void {
  // The text may have changed behind the open menu.
  const items = findLinkedItems(editor.state.doc).filter((item) => item.reference === reference);
  // The position tells apart tasks that share a reference. If typing above has moved the task from
  // 40 to 45, nothing matches 40 and the first one with the reference is taken, as it is for a
  // null position.
  const item = items.find(({ position }) => position === pos) ?? items[0];
  // The task may have been deleted while the menu was open.
  if (!item) return;
  editor
    .chain()
    .unlinkTask(item.position)
    .command(({ tr }) => {
      // The box stays as it was shown.
      if (todo) tr.setNodeAttribute(item.position, 'checked', isTodoDoneOnDay(todo, new Date()));
      return true;
    })
    .run();
}
