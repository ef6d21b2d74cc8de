import type { EditorEvents } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import { AttrStep } from '@tiptap/pm/transform';
import { errorMessage } from '../../../common/errorMessage';
import { fetchTodos } from '../../api/todos';
import { findTodoByRef } from '../../store/todos/todoCache';
import { toggleLinkedTodo } from '../../store/todos/toggleLinkedTodo';
import { notifyError } from '../../ui/notify/notify';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { textAttribute } from '../schema/attributes';

let underWay = Promise.resolve();

/** A tick that undo takes back or redo brings again is one for the todo, too. Other steps leave it as it is by now. */
export function followUndoneTicks(edit: EditorEvents['transaction']): void {
  const { editor, transaction } = edit;
  if (!isHistoryTransaction(transaction)) return;
  const settle = async (reference: string, isDone: boolean) => {
    // The text may have been written with the todo's former state by now.
    if ((await tick(reference, isDone)) && !editor.isDestroyed) editor.emit('update', edit);
  };
  for (const [index, step] of transaction.steps.entries()) {
    if (!(step instanceof AttrStep && step.attr === 'checked')) continue;
    const task = transaction.docs[index]?.nodeAt(step.pos);
    const reference = task ? textAttribute(task, 'todoRef') : '';
    // One after the other: a todo can only be toggled.
    if (reference) underWay = underWay.then(() => settle(reference, step.value === true));
  }
}

/** Answers whether the todo has changed. */
async function tick(reference: string, isDone: boolean): Promise<boolean> {
  try {
    const todo = findTodoByRef(await fetchTodos({ includeCompleted: true }), reference);
    // A repeating one has moved on to its next day, but was done today.
    if (!todo || isTodoDoneOnDay(todo, new Date()) === isDone) return false;
    await toggleLinkedTodo(todo, isDone);
    return true;
  } catch (error) {
    notifyError(errorMessage(error) || '操作失败');
    return false;
  }
}
