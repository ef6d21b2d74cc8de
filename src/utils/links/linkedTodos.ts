import { extractAppLinkIds, type ItemReference, itemRef, refSetHasItem } from './itemLinks';

export interface LinkingNote extends ItemReference {
  readonly content?: string | null;
}

interface ListedTodo extends ItemReference {
  readonly description?: string | null;
  readonly parent_todo_id?: string | number | null;
}

/** The todos that the note links and those that link the note. A subtask shows under its parent alone. */
export function linkedTodosOfNote<Todo extends ListedTodo>(
  note: LinkingNote | null | undefined,
  todos: readonly Todo[],
): Todo[] {
  if (!note) return [];
  const linked = extractAppLinkIds(note.content, 'todo');
  return dropNestedSubtasks(
    todos.filter(
      (todo) =>
        refSetHasItem(todo, linked) || refSetHasItem(note, extractAppLinkIds(todo.description, 'note')),
    ),
  );
}

/** Leaves out the subtasks whose parent is in the list as well. */
export function dropNestedSubtasks<Todo extends ListedTodo>(todos: readonly Todo[]): Todo[] {
  const refs = new Set(todos.map(itemRef));
  return todos.filter((todo) => {
    const parent = String(todo.parent_todo_id ?? '');
    return parent === '' || parent === itemRef(todo) || !refs.has(parent);
  });
}
