import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { toggleTodoComplete } from '../../api/todos';
import { createTodoOfTask } from '../../editor/todos/taskTodos';
import { itemRef, type LinkedItem } from '../../utils/links/itemLinks';
import { taskItemText } from '../schema/taskItem';
import { findTasks, type PlacedTask } from './linkedItems';

/** Makes a todo of the task at the position, and links the two. False when there is no such task, or no longer. */
export async function promoteTaskItemToTodo(
  editor: Editor,
  position: number,
  sourceNote: LinkedItem | null,
): Promise<boolean> {
  const node = editor.state.doc.nodeAt(position);
  if (!node || !isLinkable(node)) return false;
  const todo = await createTodoOfTask(taskItemText(node), sourceNote);
  const reference = itemRef(todo);
  if (!reference) throw new Error('待办没有建成');
  if (node.attrs.checked) await toggleTodoComplete(todo.id);

  const now = findAgain(editor, { position, node });
  if (now === undefined) return false;
  editor.view.dispatch(editor.state.tr.setNodeAttribute(now, 'todoRef', reference));
  return true;
}

/** Answers how many were linked. */
export async function promoteAllTaskItems(editor: Editor, sourceNote: LinkedItem | null): Promise<number> {
  let count = 0;
  for (const task of findPromotableTasks(editor.state.doc).reverse()) {
    const position = findAgain(editor, task);
    if (position !== undefined && (await promoteTaskItemToTodo(editor, position, sourceNote))) count += 1;
  }
  return count;
}

export function findPromotableTasks(doc: Node): PlacedTask[] {
  return findTasks(doc).filter(({ node }) => !node.attrs.checked && isLinkable(node));
}

export function isLinkable(node: Node): boolean {
  return node.type.name === 'taskItem' && !node.attrs.todoRef && taskItemText(node) !== '';
}

/** The user may write on meanwhile. A task is known by its line, which stays the same when the tasks below it change. */
function findAgain(editor: Editor, { position, node }: PlacedTask): number | undefined {
  if (editor.isDestroyed) return undefined;
  const alike = findTasks(editor.state.doc).filter(
    (task) => task.node.firstChild === node.firstChild && !task.node.attrs.todoRef,
  );
  return (alike.find((task) => task.position === position) ?? alike[0])?.position;
}
