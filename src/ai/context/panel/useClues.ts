import { useEffect, useMemo, useState } from 'react';
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import type { ContextMemory, RelatedNote } from '../../../../common/types/ai/contextPackage';
import type { PageNote } from '../../../../common/types/notes/note';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { requireBridge } from '../../../api/bridge';
import { itemRef } from '../../../utils/links/itemLinks';
import { clipWithEllipsis } from '../contextText';
import { fetchOpenTodos, findRelatedTodos } from '../contextTodos';
import { memoryContextItems } from '../memoryContextItems';
import { describeForQuery, findRelatedNotes } from '../relatedNotes';

export interface Clues {
  readonly notes: readonly RelatedNote[];
  readonly todos: readonly TodoRecord[];
  readonly memories: readonly ContextMemory[];
  /**
   * The sum of the three lists after their limits, so 9 at most.
   */
  readonly count: number;
  readonly isLoading: boolean;
}

interface ClueSearch {
  readonly note: PageNote;
  readonly notes: readonly PageNote[];
  readonly excludeTodos?: readonly TodoRecord[];
  /** The core is asked only while the clues are shown. */
  readonly isOpen: boolean;
}

interface Fetched extends Pick<Clues, 'todos' | 'memories'> {
  readonly query: string;
}

const EACH_KIND = 3;
const QUERY_CHARS = 1000;
const MEMORY_QUERY_CHARS = 260;

export function useClues({ note, notes: allNotes, excludeTodos, isOpen }: ClueSearch): Clues {
  const query = useMemo(() => describeForQuery(note, QUERY_CHARS), [note]);
  const notes = useMemo(
    () => findRelatedNotes({ notes: allNotes, selectedNoteId: note.id, query, limit: EACH_KIND }),
    [allNotes, note.id, query],
  );
  const fetched = useFetched(query, note.id, isOpen);
  const todos = useMemo(() => {
    const excluded = new Set(excludeTodos?.map(itemRef));
    const candidates = fetched?.todos.filter((todo) => !excluded.has(itemRef(todo))) ?? [];
    return findRelatedTodos(candidates, query, EACH_KIND);
  }, [fetched, excludeTodos, query]);
  const memories = fetched?.memories ?? [];
  const count = notes.length + todos.length + memories.length;
  // A closed panel isn't loading, though nothing has been fetched for it; its count then covers
  // the related notes alone.
  return { notes, todos, memories, count, isLoading: isOpen && !fetched };
}

function useFetched(query: string, noteId: PageNote['id'], isOpen: boolean): Fetched | null {
  const [fetched, setFetched] = useState<Fetched | null>(null);
  useEffect(() => {
    if (!isOpen) return;
    // Each run of the effect has its own flag. The cleanup lowers it, so a slow answer for an
    // earlier note can't replace a later one.
    let isWanted = true;
    void Promise.all([fetchOpenTodos(), searchMemories(query, noteId)]).then(([todos, memories]) => {
      if (isWanted) setFetched({ query, todos, memories });
    });
    return () => {
      isWanted = false;
      // Clearing the state means that a reopened panel shows as loading until a fresh answer is
      // there.
      setFetched(null);
    };
  }, [query, noteId, isOpen]);
  // On the first render with a new query the state still holds the old answer, as the cleanup runs
  // only afterwards. The comparison keeps that answer from being shown with the wrong note.
  return isOpen && fetched?.query === query ? fetched : null;
}

async function searchMemories(query: string, noteId: PageNote['id']): Promise<readonly ContextMemory[]> {
  try {
    const { mem0 } = requireBridge();
    if (!(await mem0.isAvailable()).available) return [];
    // The title and tags lead the query, so the cut to 260 characters takes the body text first.
    const answer = await mem0.search({
      userId: MEMORY_USER_ID,
      query: clipWithEllipsis(query, MEMORY_QUERY_CHARS),
      options: { limit: EACH_KIND, touch: false, exceptSource: `note:${noteId}` },
    });
    return answer.success ? memoryContextItems(answer.results, EACH_KIND) : [];
  } catch {
    return []; // the other clues are worth showing without them
  }
}
