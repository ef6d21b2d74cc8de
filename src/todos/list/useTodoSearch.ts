import { useCallback, useRef, useState } from 'react';
import { searchTodosApi } from '../../api/search';
import { useSearch } from '../../ui/lists/useSearch';
import type { TodoRow } from './todoRows';

/** What a search has found. It stands in the place of the list until that is asked for again. */
export function useTodoSearch() {
  const [found, setFound] = useState<readonly TodoRow[] | null>(null);
  const isNewestRequest = useRef(false);
  const { search, clearSearch } = useSearch({
    searchAPI: (text) => {
      isNewestRequest.current = true;
      return searchTodosApi(text);
    },
    onSearchResult: (rows, text) => {
      if (text.trim() && isNewestRequest.current) setFound(rows);
    },
    onError: (message) => console.error('Todo search error:', message),
  });
  /** Also what a search on its way will find. One that has not left yet is newer, and goes on. */
  const forgetFound = useCallback(() => {
    isNewestRequest.current = false;
    setFound(null);
  }, []);
  return { found, search, clearSearch, forgetFound };
}
