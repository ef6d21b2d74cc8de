import { useEffect, useEffectEvent, useRef, useState } from 'react';

interface SearchOrLoadOptions<Condition> {
  readonly searchFunction: (text: string) => void;
  /** For a blank text. */
  readonly loadFunction: (condition?: Condition) => void;
  readonly searchCondition?: Condition;
  readonly debounceDelay?: number;
  /** Without it nothing runs before the text has changed. */
  readonly loadOnMount?: boolean;
}

interface SearchField {
  readonly localSearchQuery: string;
  readonly setLocalSearchQuery: (text: string) => void;
}

/** The text of a search field: after a pause in typing it searches, or loads the plain list. */
export function useSearchOrLoad<Condition = undefined>({
  searchFunction,
  loadFunction,
  searchCondition,
  debounceDelay = 300,
  loadOnMount = true,
}: SearchOrLoadOptions<Condition>): SearchField {
  const [localSearchQuery, setLocalSearchQuery] = useState('');
  const handled = useRef(loadOnMount ? null : '');

  const handle = useEffectEvent((text: string) => {
    handled.current = text;
    if (text.trim()) searchFunction(text);
    else loadFunction(searchCondition);
  });

  useEffect(() => {
    if (localSearchQuery === handled.current) return;
    const timer = setTimeout(() => handle(localSearchQuery), debounceDelay);
    return () => clearTimeout(timer);
  }, [localSearchQuery, debounceDelay]);

  return { localSearchQuery, setLocalSearchQuery };
}
