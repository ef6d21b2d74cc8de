import type {
  WhiteboardFileMap,
  WhiteboardImages,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { pause } from '../../utils/time/pause';
import { loadCanvasImages } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { withPlainColors } from '../../utils/whiteboards/normalizeSceneElements';
import { isUnreadPicture } from './storedScene';

/** The shapes of a board wait so long for its pictures. A few small ones are there at once, and don't flash. */
const PICTURES_FIRST_MS = 120;

interface PictureOptions {
  /** These are not read again. */
  readonly atHand?: WhiteboardImages;
  /** Waits for all of them. */
  readonly isWhole?: boolean;
}

/** A stored scene with the pictures that could be read in time. The others are left to `loadPictures`. */
export async function loadDrawing(
  { elements, appState, fileMap }: WhiteboardScene,
  { atHand = {}, isWhole = false }: PictureOptions = {},
): Promise<Drawing> {
  let files = atHand;
  let isLate = false;
  const read = async () => {
    for await (const picture of loadPictures(fileMap, () => files)) {
      if (isLate) return;
      files = { ...files, ...picture };
    }
  };
  await (isWhole ? read() : Promise.race([read(), pause(PICTURES_FIRST_MS)]));
  isLate = true;
  const shown = liveElements(elements).filter((element) => !isUnreadPicture(element));
  return { elements: withPlainColors(shown), appState, files };
}

/** One by one: the window would stand still for as long as it decodes many photos together. */
export async function* loadPictures(
  fileMap: WhiteboardFileMap,
  getAtHand: () => WhiteboardImages,
): AsyncGenerator<WhiteboardImages> {
  for (const [id, entry] of Object.entries(fileMap)) {
    if (!getAtHand()[id]) yield await loadCanvasImages({ [id]: entry });
  }
}
