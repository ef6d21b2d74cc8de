/*
 * Runs searches against an asynchronous API and keeps the query, progress, results and error as
 * React state. `search` waits for a pause and `immediateSearch` does not; for a text that isn't
 * blank both lead to `performSearch`, which asks the API and passes the results on. Each route
 * takes a turn from `useTurns`, and the next turn aborts it, so a late timer or answer can tell
 * that it is stale.
 */
import { useEffect, useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';

type Answer<Item> =
  | { readonly success: true; readonly data?: readonly Item[] }
  | { readonly success: false; readonly error?: string };

interface SearchOptions<Item> {
  readonly searchAPI: (text: string) => Promise<Answer<Item>>;
  /** A blank text finds nothing, at once. */
  readonly onSearchResult: (found: readonly Item[], text: string) => void;
  readonly onError?: (message: string) => void;
  readonly debounceDelay?: number;
}

interface SearchState<Item> {
  readonly isSearching: boolean;
  readonly searchQuery: string;
  readonly searchResults: readonly Item[];
  readonly searchError: string | null;
}

interface Search<Item> extends SearchState<Item> {
  /** After a pause. */
  readonly search: (text: string) => void;
  readonly immediateSearch: (text: string) => void;
  /** At once, for any text, and without making it the query. */
  readonly performSearch: (text: string) => Promise<void>;
  readonly clearSearch: () => void;
}

const IDLE = { isSearching: false, searchQuery: '', searchResults: [], searchError: null } as const;

/** Each call supersedes the one before it, even while that is running. */
export function useSearch<Item>({
  searchAPI,
  onSearchResult,
  onError,
  debounceDelay = 300,
}: SearchOptions<Item>): Search<Item> {
  const [state, setState] = useState<SearchState<Item>>(IDLE);
  // Merges into the state of the moment: a timer or a pending answer holds the function of an
  // older render, whose `state` would bring old fields back.
  const change = (changes: Partial<SearchState<Item>>) => setState((now) => ({ ...now, ...changes }));
  const takeTurn = useTurns();

  const performSearch = async (text: string) => {
    const turn = takeTurn();
    change({ isSearching: true, searchError: null });
    const answer = await settle(searchAPI(text));
    // The request itself runs on; its answer is dropped here, before it reaches the state or the
    // callbacks.
    if (turn.aborted) return;
    if (answer.success) {
      const searchResults = answer.data ?? [];
      change({ isSearching: false, searchResults });
      onSearchResult(searchResults, text);
    } else {
      // An empty message gets the default too. The results of the search before stay in the state.
      const searchError = answer.error || 'Search failed';
      change({ isSearching: false, searchError });
      onError?.(searchError);
    }
  };
  const search = (searchQuery: string) => {
    const turn = takeTurn();
    if (searchQuery.trim()) {
      // The turn taken above silences a running request, which therefore can't reset `isSearching`
      // itself.
      change({ isSearching: false, searchQuery });
      // The timer isn't cleared, it just finds its turn over: with 300 ms, "a" typed at 0 and "ab"
      // at 100 send one request, for "ab" at 400.
      setTimeout(() => turn.aborted || performSearch(searchQuery), debounceDelay);
    } else {
      change({ ...IDLE, searchQuery });
      onSearchResult([], searchQuery);
    }
  };
  const clearSearch = () => search('');
  const immediateSearch = (searchQuery: string) => {
    if (!searchQuery.trim()) return clearSearch();
    change({ searchQuery });
    void performSearch(searchQuery);
  };
  return { ...state, search, immediateSearch, performSearch, clearSearch };
}

/** A turn ends when the next is taken, or when the list goes. */
function useTurns(): () => AbortSignal {
  const latest = useRef<AbortController>(null);
  useEffect(() => () => latest.current?.abort(), []);
  return () => {
    latest.current?.abort();
    latest.current = new AbortController();
    return latest.current.signal;
  };
}

/**
 * A rejected request becomes a failed answer, so `performSearch` has one path for both.
 */
function settle<Item>(request: Promise<Answer<Item>>): Promise<Answer<Item>> {
  return request.catch((error) => ({ success: false, error: errorMessage(error) }));
}
