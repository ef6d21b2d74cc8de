import type { WhiteboardImages, WhiteboardScene } from '../../../common/types/notes/whiteboard';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { loadCanvasImages } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { withPlainColors } from '../../utils/whiteboards/normalizeSceneElements';
import { isUnreadPicture } from './storedScene';

/** A stored scene with its pictures. Those that are at hand already are not read again. */
export async function loadDrawing(
  { elements, appState, fileMap }: WhiteboardScene,
  atHand: WhiteboardImages = {},
): Promise<Drawing> {
  const missing = Object.entries(fileMap).filter(([id]) => !atHand[id]);
  const files = { ...atHand, ...(await loadCanvasImages(Object.fromEntries(missing))) };
  const shown = liveElements(elements).filter((element) => !isUnreadPicture(element));
  return { elements: withPlainColors(shown), appState, files };
}
