import { useEffect } from 'react';
import { useLatest } from '../../utils/hooks/useLatest';

const POLL_MS = 5000;

/** Loads at once, and again every five seconds for as long as the component shows. */
export function usePolling(load: (isInitial: boolean) => unknown): void {
  const latestLoad = useLatest(load);
  useEffect(() => {
    latestLoad.current(true);
    const timer = setInterval(() => latestLoad.current(false), POLL_MS);
    return () => clearInterval(timer);
  }, [latestLoad]);
}
