import { useEffect, useEffectEvent } from 'react';

/** Tells when something begins to be true, and when it ends, also with its component. */
export function useTellWhile(isTrue: boolean, tell: ((isTrue: boolean) => void) | undefined): void {
  const tellNow = useEffectEvent((value: boolean) => tell?.(value));
  useEffect(() => {
    if (!isTrue) return;
    tellNow(true);
    return () => tellNow(false);
  }, [isTrue]);
}
