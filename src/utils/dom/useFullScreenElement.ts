import { useSyncExternalStore } from 'react';

/** What fills the whole screen, if anything does. The browser shows nothing outside it. */
export function useFullScreenElement(): Element | null {
  return useSyncExternalStore(follow, () => document.fullscreenElement ?? null);
}

function follow(hear: () => void): () => void {
  document.addEventListener('fullscreenchange', hear);
  return () => document.removeEventListener('fullscreenchange', hear);
}
