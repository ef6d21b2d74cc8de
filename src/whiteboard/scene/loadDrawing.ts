import type {
  WhiteboardFileMap,
  WhiteboardImage,
  WhiteboardImages,
  WhiteboardScene,
} from '../../../common/types/notes/whiteboard';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { pause } from '../../utils/time/pause';
import { loadCanvasImages } from '../../utils/whiteboards/canvasImages';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { withPlainColors } from '../../utils/whiteboards/normalizeSceneElements';
import { type LoadedPicture, readPhotos } from './photos/readPhotos';
import { isUnreadPicture } from './storedScene';

/** The shapes of a board wait so long for its pictures. A few small ones are there at once, and don't flash. */
const PICTURES_FIRST_MS = 120;

/** A larger one would hold the window up if it came with the shapes. */
const SMALL_CHARACTERS = 500_000;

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
    for (const [id, entry] of Object.entries(fileMap)) {
      if (files[id]) continue;
      const picture = await loadCanvasImages({ [id]: entry });
      if (isLate || (!isWhole && isLarge(picture[id]))) return;
      files = { ...files, ...picture };
    }
  };
  await (isWhole ? read() : Promise.race([read(), pause(PICTURES_FIRST_MS)]));
  isLate = true;
  const shown = liveElements(elements).filter((element) => !isUnreadPicture(element));
  return { elements: withPlainColors(shown), appState, files };
}

function isLarge(picture?: WhiteboardImage): boolean {
  return picture !== undefined && picture.dataURL.length > SMALL_CHARACTERS;
}

/** Those that are still missing, a few at a time: the window would stand still for as long as it takes in many together. */
export async function* loadPictures(
  fileMap: WhiteboardFileMap,
  getAtHand: () => WhiteboardImages,
): AsyncGenerator<readonly LoadedPicture[]> {
  const findMissing = () => Object.entries(fileMap).filter(([id]) => !getAtHand()[id]);
  yield* readPhotos(Object.fromEntries(findMissing()));
  for (const [id, entry] of findMissing())
    yield Object.values(await loadCanvasImages({ [id]: entry })).map((picture) => ({ picture }));
}
