import { useEffect, useRef } from 'react';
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

interface Search {
  readonly search: (text: string) => void;
  readonly clearSearch: () => void;
}

/** Searches after a pause. Each call supersedes the one before it, even while that is running. */
export function useSearch<Item>({
  searchAPI,
  onSearchResult,
  onError,
  debounceDelay = 300,
}: SearchOptions<Item>): Search {
  const latest = useRef<AbortController>(null);
  useEffect(() => () => latest.current?.abort(), []);

  const search = (text: string) => {
    latest.current?.abort();
    if (!text.trim()) return onSearchResult([], text);
    const turn = new AbortController();
    latest.current = turn;
    setTimeout(async () => {
      if (turn.signal.aborted) return;
      const answer = await settle(searchAPI(text));
      if (turn.signal.aborted) return;
      if (answer.success) onSearchResult(answer.data ?? [], text);
      else onError?.(answer.error ?? 'Search failed');
    }, debounceDelay);
  };
  return { search, clearSearch: () => search('') };
}

function settle<Item>(request: Promise<Answer<Item>>): Promise<Answer<Item>> {
  return request.catch((error) => ({ success: false, error: errorMessage(error) }));
}
