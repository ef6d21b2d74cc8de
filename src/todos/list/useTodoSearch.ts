import { useCallback, useRef, useState } from 'react';
import { searchTodosApi } from '../../api/search';
import { useSearch } from '../../ui/lists/useSearch';
import type { TodoRow } from './todoRows';

/** What a search has found. It stands in the place of the list until that is asked for in another form. */
export function useTodoSearch() {
  const [found, setFound] = useState<readonly TodoRow[] | null>(null);
  const isNewestRequest = useRef(false);
  const shownText = useRef<string>(null);
  const { search, clearSearch } = useSearch({
    searchAPI: (text) => {
      isNewestRequest.current = true;
      return searchTodosApi(text);
    },
    onSearchResult: (rows, text) => {
      if (!text.trim() || !isNewestRequest.current) return;
      shownText.current = text;
      setFound(rows);
    },
    onError: (message) => console.error('Todo search error:', message),
  });
  /** Also what a search on its way will find. One that has not left yet is newer, and goes on. */
  const forgetFound = useCallback(() => {
    isNewestRequest.current = false;
    shownText.current = null;
    setFound(null);
  }, []);
  /** Todos may have changed. It is no search of its own, which would supersede the one that is being typed. */
  const refreshFound = useCallback(async () => {
    const text = shownText.current;
    if (text === null) return;
    const answer = await searchTodosApi(text);
    if (answer.success && text === shownText.current) setFound(answer.data);
  }, []);
  return { found, search, clearSearch, forgetFound, refreshFound };
}
