import { useEffect, useState } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';

/** Whoever ticks one todo after the other must not have the next one move up under the pointer. */
const CALM_MS = 1500;

/** Those that were completed a moment ago. They leave the open ones together, once nobody has ticked for a while. */
export function useLeavingTodos(open: readonly TodoRecord[]): ReadonlySet<number> {
  const [last, setLast] = useState(open);
  const [leaving, setLeaving] = useState<ReadonlySet<number>>(new Set());
  if (open !== last) {
    const present = new Set(open.map(({ id }) => id));
    const gone = last.filter(({ id }) => !present.has(id));
    setLast(open);
    // Any other change can be a tick as well: a repeating todo stays among the open ones.
    if (gone.length + leaving.size > 0) setLeaving(new Set([...leaving, ...gone.map(({ id }) => id)]));
  }
  useEffect(() => {
    if (leaving.size === 0) return;
    const timer = setTimeout(() => setLeaving(new Set()), CALM_MS);
    return () => clearTimeout(timer);
  }, [leaving]);
  return leaving;
}
