import { useRef, useState } from 'react';
import type { FoundMemory } from '../../../../common/types/ai/memory';
import { useError } from '../../../ui/notify/useError';
import type { LayerChoice } from '../layers';
import { OWNER } from '../useMemoryData';

export type MemorySearch = ReturnType<typeof useMemorySearch>;

const RESULT_LIMIT = 20;

/** Finds memories by their meaning. `results` is null while no search is shown. */
export function useMemorySearch(filter: LayerChoice) {
  const { showError } = useError();
  const [query, setQuery] = useState('');
  const [results, setResults] = useState<readonly FoundMemory[] | null>(null);
  const [isSearching, setSearching] = useState(false);
  // An answer that comes after the field was emptied or the layer changed is not shown.
  const lastSearch = useRef(0);

  const clearResults = () => {
    lastSearch.current++;
    setResults(null);
    setSearching(false);
  };

  const run = async () => {
    if (!query.trim()) return clearResults();
    const search = ++lastSearch.current;
    // Looking is not using: it must not keep a memory from expiring, nor raise its rank.
    const options = { limit: RESULT_LIMIT, touch: false, ...(filter !== 'all' && { layers: [filter] }) };
    setSearching(true);
    try {
      const answer = await appBridge.mem0.search({ ...OWNER, query: query.trim(), options });
      if (search === lastSearch.current) setResults(answer.success ? answer.results : []);
    } catch (error) {
      showError(error, '搜索失败');
    } finally {
      if (search === lastSearch.current) setSearching(false);
    }
  };

  return {
    query,
    results,
    isSearching,
    run,
    clearResults,
    changeQuery(text: string) {
      setQuery(text);
      if (text === '') clearResults();
    },
    dropResult: (id: number) => setResults((found) => found?.filter((one) => one.id !== id) ?? null),
    rewordResult: (id: number, content: string) =>
      setResults((found) => found?.map((one) => (one.id === id ? { ...one, content } : one)) ?? null),
  };
}
