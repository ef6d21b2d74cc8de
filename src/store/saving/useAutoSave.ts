import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { AutoSave, type AutoSaveSource } from './AutoSave';

/** The autosave of one editor. Its functions stay the same, and call what was handed in last. */
export function useAutoSave(
  save: AutoSaveSource['save'],
  debounceMs = 2000,
  maxWaitMs = Math.max(debounceMs, 5000),
  readChange: AutoSaveSource['readChange'] = () => undefined,
): Omit<AutoSave, 'mount'> {
  const latest = useRef<AutoSaveSource>({ save, readChange });
  useLayoutEffect(() => {
    latest.current = { save, readChange };
  });

  const [autoSave] = useState(() => {
    const source: AutoSaveSource = {
      save: () => latest.current.save(),
      readChange: () => latest.current.readChange(),
    };
    return new AutoSave(source, { quietMs: debounceMs, longestMs: maxWaitMs });
  });
  useEffect(() => autoSave.mount(), [autoSave]);
  return autoSave;
}
