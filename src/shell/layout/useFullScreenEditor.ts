import { useSyncExternalStore } from 'react';

/** The note editor while it fills the whole screen: panels have to be drawn inside it then. */
export function useFullScreenEditor(): Element | null {
  return useSyncExternalStore(followFullScreen, findEditor);
}

function findEditor(): Element | null {
  const element = document.fullscreenElement;
  return element?.getAttribute('data-zezar-note-editor') === 'true' ? element : null;
}

function followFullScreen(hear: () => void): () => void {
  document.addEventListener('fullscreenchange', hear);
  return () => document.removeEventListener('fullscreenchange', hear);
}
