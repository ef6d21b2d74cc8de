import { useState } from 'react';
import { readStored, writeStored } from '../../../utils/pageStorage';

const KEY = 'zezar.relatedContext.expanded';

/** Whether the user keeps the panel open, and how to change that. */
export function useExpanded(): readonly [isExpanded: boolean, toggle: () => void] {
  const [isExpanded, setIsExpanded] = useState(() => readStored(KEY) === true);
  const toggle = () => {
    setIsExpanded(!isExpanded);
    writeStored(KEY, !isExpanded);
  };
  return [isExpanded, toggle];
}
