import { useStore } from '../../store/useStore';
import { selectVisibleNoteId } from '../../utils/pageLocation';

declare global {
  interface Window {
    /** The core reads here which note the user is looking at. */
    __zezarVisibleNoteId?: number | string | null;
  }
}

/** Answers how to end it. */
export function publishPageGlobals(): () => void {
  const publish = () => {
    window.__zezarVisibleNoteId = selectVisibleNoteId(useStore.getState());
  };
  publish();
  return useStore.subscribe(publish);
}
