import { Suspense, useEffect, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { lazily } from '../../utils/lazily';
import { LazyTodoEditDialog } from './LazyTodoEditDialog';

const TodoListDialog = lazily(() => import('./TodoListDialog'), 'TodoListDialog');

/** Stands once in every window, and shows the todos and lists that any part of the page asks for. */
export function TodoDialogHost() {
  const [todo, setTodo] = useState<TodoRecord | null>(null);
  const [reference, setReference] = useState<string | null>(null);
  useEffect(() => {
    const showTodo = (event: WindowEventMap['zezar:open-todo']) => setTodo(event.detail);
    const showList = (event: WindowEventMap['zezar:open-todo-list']) => setReference(event.detail);
    window.addEventListener('zezar:open-todo', showTodo);
    window.addEventListener('zezar:open-todo-list', showList);
    return () => {
      window.removeEventListener('zezar:open-todo', showTodo);
      window.removeEventListener('zezar:open-todo-list', showList);
    };
  }, []);

  // Each dialog has its own Suspense, so loading the code of one does not hide the other.
  return (
    <>
      <Suspense>
        {reference && <TodoListDialog reference={reference} onClose={() => setReference(null)} />}
      </Suspense>
      <Suspense>{todo && <LazyTodoEditDialog open todo={todo} onClose={() => setTodo(null)} />}</Suspense>
    </>
  );
}
