import { useCallback, useEffect, useRef } from 'react';

/** Answers a function that tells whether the component still stands on the page, for work that can outlast it. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(() => isShown.current, []);
}
