import Box from '@mui/material/Box';
import { useMemo } from 'react';
import { translate } from '../../i18n/translate';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { useAllNotes } from '../../store/useAllNotes';
import { MenuRowButton } from '../../ui/MenuRowButton';
import { resolveTodoListScope } from '../../utils/links/todoScopes';
import { isTodoCompleted } from '../../utils/todoDates';
import { requestOpenTodo } from '../../utils/todoEvents';

/** The todos of a scope. Each opens its dialog. */
export function TodoListContent({ reference }: { readonly reference: string }) {
  const { todos, loading, error } = useTodoCache();
  const notes = useAllNotes(reference.startsWith('note/'));
  const listed = useMemo(() => resolveTodoListScope(todos, reference, notes), [todos, reference, notes]);
  if (loading) return null;
  if (error || listed.length === 0) {
    return <Box sx={{ color: 'text.secondary' }}>{error || translate('todos.noTodos')}</Box>;
  }
  return listed.map((todo) => (
    <MenuRowButton key={todo.id} onClick={() => requestOpenTodo(todo)}>
      {isTodoCompleted(todo) ? <s>{todo.content}</s> : todo.content}
    </MenuRowButton>
  ));
}
