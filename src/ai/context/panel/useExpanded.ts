import { useState } from 'react';

const KEY = 'zezar.relatedContext.expanded';

/** Whether the user keeps the panel open, and how to change that. */
export function useExpanded(): readonly [isExpanded: boolean, toggle: () => void] {
  const [isExpanded, setIsExpanded] = useState(read);
  const toggle = () => {
    setIsExpanded(!isExpanded);
    try {
      localStorage.setItem(KEY, String(!isExpanded));
    } catch {
      // Without a storage the choice holds until the panel goes.
    }
  };
  return [isExpanded, toggle];
}

function read(): boolean {
  try {
    return localStorage.getItem(KEY) === 'true';
  } catch {
    return false;
  }
}
