import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { finishBeforeSaving } from '../../store/saving/saveBarrier';
import { notifyError } from '../../ui/notify/notify';
import { holdsMiddleOf } from '../../utils/diagrams/elements/textGround';
import type { Point, Size } from '../../utils/diagrams/elements/types';
import { measurePicture } from '../../utils/media/measurePicture';
import { pause } from '../../utils/time/pause';
import { generateElementId } from '../../utils/whiteboards/canvasText';
import { type Drawing, type DrawingComponent, forComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { findInHand } from './findInHand';
import { layOutPictures } from './layOutPictures';
import { readNamedPicture } from './namedPictures';
import { addPicture, readPicture, type StorePicture } from './wholePictures';

export interface PictureBoard {
  readonly component: DrawingComponent;
  readonly api: DrawingApi;
  readonly store?: StorePicture;
  /** Told before a picture is read, and only then put on the board. */
  readonly expect?: () => void;
  /** Answers how to add to the board once the user has left it. */
  readonly findLeft?: () => AddToLeft | undefined;
}

export type AddToLeft = (addition: Pick<Drawing, 'elements' | 'files'>) => Promise<void>;

/** In pixels, at the top of the view. */
const TOOLBAR_ROOM = 72;
const AT_ONCE = 4;
const BEFORE_SAVING_MS = 3000;

/**
 * For pictures that are dropped or pasted: by itself the component takes only the first. They have their places at once, and
 * show as they are read.
 */
export async function insertPictures(
  board: PictureBoard,
  files: readonly File[],
  place: Point,
): Promise<void> {
  board.expect?.();
  const measured = await Promise.all(files.map(async (file) => ({ file, size: await measure(file) })));
  const pictures = measured.flatMap(({ file, size }) => (size ? [{ file, size }] : []));
  if (pictures.length < files.length) notifyError('无法读取这张图片');
  const boxes = findRoom(board, place)(pictures.map(({ size }) => size));
  const frames = makeFrames(board, boxes);
  addFrames(board, frames);
  select(board, frames);
  // One by one: together, many photos would take too much memory.
  for (const [index, { file }] of pictures.entries()) await fillFrame(board, frames[index], file);
}

/**
 * For those that a note or a page names, each as soon as it has come: one host can take a minute. They go around the place, or
 * below the words that came with them.
 */
export async function insertNamedPictures(
  board: PictureBoard,
  addresses: readonly string[],
  place: Point,
  words: Elements,
): Promise<void> {
  const layOut = findRoom(board, place, words);
  const own = [...words];
  const readSelection = () => Object.keys(board.api.getAppState().selectedElementIds).sort().join();
  let selection = words.length > 0 ? idsOf(words).sort().join() : readSelection();
  const add = async (file: File, index: number) => {
    const size = await measure(file);
    const box = size && layOut(addresses.map(() => size))[index];
    const [frame] = makeFrames(board, box ? [box] : []);
    if (!frame) throw new Error('无法读取这张图片');
    const addToLeft = board.findLeft?.();
    if (addToLeft) {
      const picture = await readPicture(file);
      const elements = [{ ...frame, fileId: picture.id }];
      return addToLeft({ elements, files: { [picture.id]: picture } });
    }
    addFrames(board, [frame]);
    own.push(frame);
    // Who has gone on to something else keeps it in hand.
    if (readSelection() === selection && !findInHand(board.api)) select(board, own);
    selection = idsOf(own).sort().join();
    await fillFrame(board, frame, file);
  };

  const queue = addresses.entries();
  let missing = 0;
  const work = async () => {
    for (const [index, address] of queue) {
      try {
        await add(await readNamedPicture(address), index);
      } catch {
        missing += 1;
      }
    }
  };
  const all = Promise.all(Array.from({ length: AT_ONCE }, work));
  // Who quits right after it still gets them, but a host that hangs holds nobody up.
  void finishBeforeSaving(Promise.race([all, pause(BEFORE_SAVING_MS)]));
  await all;
  if (missing > 0) notifyError('无法读取这张图片');
}

type Elements = readonly ExcalidrawElement[];
type LayOut = (sizes: readonly Size[]) => ReturnType<typeof layOutPictures>;

/** In the part of the board that is seen now. */
function findRoom({ component, api }: PictureBoard, { x, y }: Point, words: Elements = []): LayOut {
  const { scrollX, scrollY, zoom, width, height, offsetLeft, offsetTop } = api.getAppState();
  const view = {
    x: -scrollX,
    y: TOOLBAR_ROOM / zoom.value - scrollY,
    width: width / zoom.value,
    height: (height - TOOLBAR_ROOM) / zoom.value,
  };
  if (words.length > 0) {
    const [left, , right, bottom] = component.getCommonBounds(words);
    return (sizes) => layOutPictures(sizes, { x: (left + right) / 2, y: bottom }, view, true);
  }
  const middle = {
    x: (x - offsetLeft) / zoom.value - scrollX,
    y: (y - offsetTop) / zoom.value - scrollY,
  };
  return (sizes) => layOutPictures(sizes, middle, view);
}

function select({ api }: PictureBoard, elements: Elements): void {
  const selectedElementIds = Object.fromEntries(idsOf(elements).map((id) => [id, true as const]));
  api.updateScene({ appState: { selectedElementIds } });
}

function idsOf(elements: Elements): string[] {
  return elements.map(({ id }) => id);
}

function makeFrames({ component, api }: PictureBoard, boxes: ReturnType<LayOut>): Elements {
  const shown = api.getSceneElements();
  const elements = boxes.map((box) => ({
    ...box,
    id: generateElementId(),
    type: 'image',
    strokeColor: 'transparent',
    frameId: shown.findLast((element) => element.type === 'frame' && holdsMiddleOf(element, box))?.id,
  }));
  return component.restoreElements(forComponent({ elements }).elements, null);
}

function addFrames({ api }: PictureBoard, frames: Elements): void {
  api.updateScene({ elements: [...api.getSceneElementsIncludingDeleted(), ...frames] });
}

async function fillFrame(
  { component, api, store }: PictureBoard,
  frame: ExcalidrawElement | undefined,
  file: File,
): Promise<void> {
  const picture = await readPicture(file, store);
  const elements = api
    .getSceneElementsIncludingDeleted()
    .map((element) =>
      element.id === frame?.id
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
