import type { WhiteboardImages, WhiteboardScene } from '../../../common/types/notes/whiteboard';
import type { WhiteboardStyle } from '../../store/main/settingsCopy';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { loadCanvasImages } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { normalizeSceneElements } from './normalizeSceneElements';
import { isUnreadPicture } from './storedScene';

/** A stored scene in the user's style and with its pictures. Those that are at hand already are not read again. */
export async function loadDrawing(
  { elements, appState, fileMap }: WhiteboardScene,
  style: WhiteboardStyle,
  atHand: WhiteboardImages = {},
): Promise<Drawing> {
  const missing = Object.entries(fileMap).filter(([id]) => !atHand[id]);
  const files = { ...atHand, ...(await loadCanvasImages(Object.fromEntries(missing))) };
  const shown = liveElements(elements).filter((element) => !isUnreadPicture(element));
  return { elements: normalizeSceneElements(shown, style), appState, files };
}
