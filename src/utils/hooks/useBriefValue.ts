import { useEffect, useState } from 'react';

/** A state that falls back to null by itself, such as "已复制" on a button. Each other value starts the time anew. */
export function useBriefValue<Value>(durationMs: number) {
  const [value, setValue] = useState<Value | null>(null);
  useEffect(() => {
    if (value === null) return;
    const timer = setTimeout(() => setValue(null), durationMs);
    return () => clearTimeout(timer);
  }, [value, durationMs]);
  return [value, setValue] as const;
}
