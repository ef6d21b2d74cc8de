import { useMemo, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { Fields, WindowRuntime } from './windowRuntime';

const NO_RUNTIME = 'runtime 不可用';

/** A list of the core's, with the way to fetch and to change it. It fetches nothing by itself. */
export function useRuntimeList(runtime: WindowRuntime | null, scope: 'notes' | 'todos' | 'tags') {
  const [items, setItems] = useState<readonly Fields[]>([]);
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const actions = useMemo(() => {
    /** A failure only shows in `error`. */
    const fetch = async (options: Fields = {}) => {
      if (!runtime) return void setError(NO_RUNTIME);
      setLoading(true);
      setError(null);
      try {
        const found = await runtime[scope].getAll(options);
        setItems(found);
        return found;
      } catch (failure) {
        console.error(`[ZezarReact] 获取 ${scope} 失败:`, failure);
        return void setError(errorMessage(failure));
      } finally {
        setLoading(false);
      }
    };
    /** A failure reaches the caller. */
    const change = async <Answer>(request: (runtime: WindowRuntime) => Promise<Answer>) => {
      if (!runtime) throw new Error(NO_RUNTIME);
      try {
        const answer = await request(runtime);
        await fetch();
        return answer;
      } catch (failure) {
        console.error(`[ZezarReact] 修改 ${scope} 失败:`, failure);
        throw failure;
      }
    };
    return { fetch, change };
  }, [runtime, scope]);

  return { items, loading, error, ...actions };
}

export function requireRuntime(runtime: WindowRuntime | null): void {
  if (!runtime) throw new Error(NO_RUNTIME);
}
