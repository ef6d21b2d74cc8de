import { useEffect } from 'react';
import { subscribeTodoRefCache, useTodoCacheStore } from './todoCache';

/** The todos for a view that shows references to them. While it is not enabled it causes no loads. */
export function useTodoCache({ enabled = true }: { readonly enabled?: boolean } = {}) {
  useEffect(() => (enabled ? subscribeTodoRefCache() : undefined), [enabled]);
  return useTodoCacheStore();
}
