import type { DesktopWindow } from '../shell';

/** Tells when the page that a window shows now is gone. Answers how to stop listening. */
export function onPageEnd(window: DesktopWindow, hear: () => void): () => void {
  let hasLoaded = false;
  // The page itself can ask while it still loads.
  void window.loaded.then(
    () => {
      hasLoaded = true;
    },
    () => {},
  );
  /** What loads later is a new page: the one before it has gone with all that it was doing. */
  const hearNewPage = () => {
    if (hasLoaded) hear();
  };
  window.on('closed', hear);
  window.on('page-crashed', hear);
  window.on('loaded', hearNewPage);
  return () => {
    window.off('closed', hear);
    window.off('page-crashed', hear);
    window.off('loaded', hearNewPage);
  };
}
