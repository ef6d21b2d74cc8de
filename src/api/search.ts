import { errorMessage } from '../../common/errorMessage';
import { parseTags } from '../../common/parseTags';
import type { NoteMatch, PageNote } from '../../common/types/notes/note';
import type { Failure, ResultEnvelope } from '../../common/types/result';
import type { PrioritisedTodo } from '../../common/types/todos/todo';
import { isTodoCompleted } from '../utils/todos/todoDates';
import { getPriorityFromFlags } from '../utils/todos/todoPriority';
import { findBridge } from './bridge';

type FoundNote = PageNote & Pick<NoteMatch, 'relevance'>;

interface FoundTodo extends PrioritisedTodo {
  readonly completed: boolean;
}

type Found<Item> = { readonly success: true; readonly data: readonly Item[] } | Failure;

const MAX_NOTES = 2000;

/** Neither search ever fails: a failure is a value. */
export function searchNotesApi(query: string): Promise<Found<FoundNote>> {
  return search(
    'notes',
    () => findBridge()?.notes?.search?.(query, { limit: MAX_NOTES }),
    (match) => ({ ...match, tags: parseTags(match.tags) }),
  );
}

/** The same notes by their ids alone. */
export function searchNoteIdsApi(query: string): Promise<Found<PageNote['id']>> {
  return search(
    'notes',
    () => findBridge()?.notes?.searchIds?.(query, { limit: MAX_NOTES }),
    (id) => id,
  );
}

export function searchTodosApi(query: string): Promise<Found<FoundTodo>> {
  // The computed fields stand after the spread so that they win over fields of the same name in
  // the row. Both flags give 'urgent', importance alone 'important', urgency alone 'normal',
  // neither 'low'.
  return search(
    'todos',
    () => findBridge()?.todos?.search?.(query),
    (todo) => ({
      ...todo,
      completed: isTodoCompleted(todo),
      title: todo.content,
      priority: getPriorityFromFlags(todo.is_important, todo.is_urgent),
    }),
  );
}

/** `request` starts nothing on a page that lacks the search. */
async function search<Row, Item>(
  items: 'notes' | 'todos',
  request: () => Promise<ResultEnvelope<readonly Row[]>> | undefined,
  toItem: (row: Row) => Item,
): Promise<Found<Item>> {
  try {
    // Called inside the try, so an error thrown while the request starts becomes a value too.
    const pending = request();
    if (!pending) throw new Error(`${items === 'notes' ? 'Notes' : 'Todos'} search API not available`);
    const answer = await pending;
    // A success without data counts as an empty list. A failure from the core is passed on as it
    // is and isn't logged.
    return answer.success ? { success: true, data: (answer.data ?? []).map(toItem) } : answer;
  } catch (error) {
    console.error(`Failed to search ${items}:`, error);
    return { success: false, error: errorMessage(error) };
  }
}
