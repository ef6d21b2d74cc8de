import { useStore } from '../../store/useStore';
import type { checkCanvasProposal } from '../../utils/diagrams/canvasCheck';
import { selectVisibleNoteId } from '../../utils/pageLocation';
import type { checkWidgetDraft } from '../../utils/widgets/widgetCheck';

declare global {
  interface Window {
    /** The core reads here which note the user is looking at. */
    __zezarVisibleNoteId?: number | string | null;
    /** The core has the assistant's canvases rendered here before it offers them. */
    __zezarCanvasCheck?: typeof checkCanvasProposal;
    /** And its widgets run. */
    __zezarWidgetCheck?: typeof checkWidgetDraft;
  }
}

/** Answers how to end it. */
export function publishPageGlobals(): () => void {
  const publish = () => {
    window.__zezarVisibleNoteId = selectVisibleNoteId(useStore.getState());
  };
  publish();
  const endPublishing = useStore.subscribe(publish);
  window.__zezarCanvasCheck = async (request) =>
    (await import('../../utils/diagrams/canvasCheck')).checkCanvasProposal(request);
  window.__zezarWidgetCheck = async (request) =>
    (await import('../../utils/widgets/widgetCheck')).checkWidgetDraft(request);
  return () => {
    endPublishing();
    delete window.__zezarCanvasCheck;
    delete window.__zezarWidgetCheck;
  };
}
