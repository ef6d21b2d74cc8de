import type { DesktopWindow } from '../shell';

/** A page that has loaded is a new one: the one before it has gone with all that it was doing. */
const PAGE_ENDINGS = ['closed', 'page-crashed', 'loaded'] as const;

/** Tells when the page that a window shows now is gone. Answers how to stop listening. */
export function onPageEnd(window: DesktopWindow, hear: () => void): () => void {
  for (const ending of PAGE_ENDINGS) window.on(ending, hear);
  return () => {
    for (const ending of PAGE_ENDINGS) window.off(ending, hear);
  };
}
