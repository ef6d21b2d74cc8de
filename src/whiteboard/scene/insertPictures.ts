import { notifyError } from '../../ui/notify/notify';
import { holdsMiddleOf } from '../../utils/diagrams/elements/textGround';
import type { Point, Size } from '../../utils/diagrams/elements/types';
import { measurePicture } from '../../utils/media/measurePicture';
import { generateElementId } from '../../utils/whiteboards/canvasText';
import { type DrawingComponent, forComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { layOutPictures } from './layOutPictures';
import { addPicture, readPicture, type StorePicture } from './wholePictures';

interface PictureBoard {
  readonly component: DrawingComponent;
  readonly api: DrawingApi;
  readonly store?: StorePicture;
}

/** In pixels, at the top of the view. */
const TOOLBAR_ROOM = 72;

/**
 * For pictures that are dropped or pasted: by itself the component takes only the first. They have their places at once, and
 * show as they are read. Without a place in the window they go into the middle.
 */
export async function insertPictures(
  board: PictureBoard,
  files: readonly File[],
  place: Point | undefined,
): Promise<void> {
  const measured = await Promise.all(files.map(async (file) => ({ file, size: await measure(file) })));
  const pictures = measured.flatMap(({ file, size }) => (size ? [{ file, size }] : []));
  if (pictures.length < files.length) notifyError('无法读取这张图片');
  const ids = addFrames(
    board,
    pictures.map(({ size }) => size),
    place,
  );
  // One by one: together, many photos would take too much memory.
  for (const [index, { file }] of pictures.entries()) await fillFrame(board, ids[index], file);
}

function addFrames({ component, api }: PictureBoard, sizes: readonly Size[], place?: Point): string[] {
  const { scrollX, scrollY, zoom, width, height, offsetLeft, offsetTop } = api.getAppState();
  const view = {
    x: -scrollX,
    y: TOOLBAR_ROOM / zoom.value - scrollY,
    width: width / zoom.value,
    height: (height - TOOLBAR_ROOM) / zoom.value,
  };
  const { x, y } = place ?? { x: offsetLeft + width / 2, y: offsetTop + height / 2 };
  const middle = {
    x: (x - offsetLeft) / zoom.value - scrollX,
    y: (y - offsetTop) / zoom.value - scrollY,
  };
  const boxes = layOutPictures(sizes, middle, view);
  const shown = api.getSceneElements();
  const made = boxes.map((box) => ({
    ...box,
    id: generateElementId(),
    type: 'image',
    strokeColor: 'transparent',
    frameId: shown.findLast((element) => element.type === 'frame' && holdsMiddleOf(element, box))?.id,
  }));
  const frames = component.restoreElements(forComponent({ elements: made }).elements, null);
  api.updateScene({
    elements: [...api.getSceneElementsIncludingDeleted(), ...frames],
    appState: { selectedElementIds: Object.fromEntries(frames.map(({ id }) => [id, true])) },
  });
  return frames.map(({ id }) => id);
}

async function fillFrame(
  { component, api, store }: PictureBoard,
  frameId: string | undefined,
  file: File,
): Promise<void> {
  const picture = await readPicture(file, store);
  const elements = api
    .getSceneElementsIncludingDeleted()
    .map((element) =>
      element.id === frameId
        ? { ...component.newElementWith(element, {}, true), fileId: picture.id }
        : element,
    );
  api.updateScene({ elements: forComponent({ elements }).elements });
  addPicture(api, picture);
}

async function measure(file: File): Promise<Size | undefined> {
  const address = URL.createObjectURL(file);
  return measurePicture(address).finally(() => URL.revokeObjectURL(address));
}
