import type { TodoRecord } from '../../../common/types/todos/todo';
import { parseIdList } from '../parseIdList';
import { extractAppLinkIds, itemRef } from './itemLinks';
import { dropNestedSubtasks, type LinkingNote, linkedTodosOfNote } from './linkedTodos';

export interface NoteTodoRefs {
  readonly tasks: readonly TodoRecord[];
  readonly hasReferences: boolean;
  /** Links to todos that are deleted, or not here yet. */
  readonly missingCount: number;
}

/** The todos of a list in a note. Its scope is "all", "tag/<name>" or "note/<reference>". They keep their order. */
export function resolveTodoListScope(
  todos: readonly TodoRecord[],
  scope: string,
  notes: readonly LinkingNote[] = [],
): TodoRecord[] {
  const [kind, ...parts] = scope.split('/');
  const name = parts.join('/');
  if (kind === 'all') return todos.filter((todo) => !isSubtask(todo));
  if (kind === 'tag') return dropNestedSubtasks(todos.filter(({ tags }) => parseIdList(tags).includes(name)));
  if (kind !== 'note') return [];
  // Todos can name a note that isn't here.
  return linkedTodosOfNote(notes.find((note) => itemRef(note) === name) ?? { sync_id: name }, todos);
}

/** Every todo that belongs to a note: those it links, those that link it, and those of its lists. */
export function collectNoteTodoRefs(
  note: LinkingNote | null | undefined,
  todos: readonly TodoRecord[],
  notes: readonly LinkingNote[] = [],
): NoteTodoRefs {
  if (!note) return { tasks: [], hasReferences: false, missingCount: 0 };
  const linked = [...extractAppLinkIds(note.content, 'todo')];
  const scopes = [...extractAppLinkIds(note.content, 'todo-list')];
  // In front of its stored self, which lacks what was typed a moment ago.
  const listed = scopes.flatMap((scope) => resolveTodoListScope(todos, scope, [note, ...notes]));
  const tasks = dropNestedSubtasks([...new Set([...linkedTodosOfNote(note, todos), ...listed])]);
  const known = new Set(todos.map(itemRef));
  return {
    tasks,
    hasReferences: tasks.length + linked.length + scopes.length > 0,
    missingCount: linked.filter((ref) => !known.has(ref)).length,
  };
}

/** A number there is left over from the earlier repeating todos. */
export function isSubtask({ parent_todo_id }: TodoRecord): boolean {
  return typeof parent_todo_id === 'string' && parent_todo_id !== '';
}
