import type { OrderedExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import type { WhiteboardElement, WhiteboardImages } from '../../../common/types/notes/whiteboard';
import { finishBeforeSaving } from '../../store/saving/saveBarrier';
import { notifyError } from '../../ui/notify/notify';
import { holdsMiddleOf } from '../../utils/diagrams/elements/textGround';
import type { Point, Size } from '../../utils/diagrams/elements/types';
import { measurePicture } from '../../utils/media/measurePicture';
import { pause } from '../../utils/time/pause';
import { generateElementId } from '../../utils/whiteboards/canvasText';
import { type DrawingComponent, forComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { keepStepOpen } from './componentSteps';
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
  /** Who shows the board now: the user may have left it, and come back. */
  readonly findApi: () => DrawingApi | undefined;
  /** For a board that nobody shows. */
  readonly addToLeft?: AddToLeft;
}

/** What is undone comes only with its step. */
export type AddToLeft = (addition: Addition, isUndone: boolean) => Promise<void>;

export interface Addition {
  readonly elements: Elements;
  readonly files: WhiteboardImages;
}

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
  addElements(board.api, frames);
  select(board.api, frames);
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
  if (addresses.length === 0) return;
  const layOut = findRoom(board, place, words);
  const own = [...words];
  let selection = words.length > 0 ? idsOf(words).sort().join() : readSelection(board.api);
  const step = keepStepOpen(board.component, board.api, words.length > 0);
  const add = async (file: File, index: number) => {
    const size = await measure(file);
    const box = size && layOut(addresses.map(() => size))[index];
    if (!box) throw new Error('无法读取这张图片');
    const picture = await readPicture(file);
    if (board.findApi() && !step?.isUndone) await board.store?.(picture);

    const api = board.findApi();
    const isUndone = step?.isUndone === true;
    const elements = makeFrames(board, [{ ...box, fileId: picture.id, isDeleted: isUndone }]);
    for (const { id } of elements) step?.ids.add(id);
    if (!api) return board.addToLeft?.({ elements, files: { [picture.id]: picture } }, isUndone);
    const { NEVER, IMMEDIATELY } = board.component.CaptureUpdateAction;
    addElements(api, elements, step ? NEVER : IMMEDIATELY);
    addPicture(api, picture);
    if (isUndone) return;
    own.push(...elements);
    // Who has gone on to something else keeps it in hand.
    if (readSelection(api) === selection && !findInHand(api)) select(api, own);
    selection = idsOf(own).sort().join();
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
  if (step) step.isAwaited = false;
  if (missing > 0 && !step?.isUndone) notifyError('无法读取这张图片');
}

type Elements = readonly OrderedExcalidrawElement[];
type LayOut = (sizes: readonly Size[]) => readonly Box[];
type Box = ReturnType<typeof layOutPictures>[number];
type Content = Pick<WhiteboardElement, 'fileId' | 'isDeleted'>;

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

function readSelection(api: DrawingApi): string {
  return Object.keys(api.getAppState().selectedElementIds).sort().join();
}

function select(api: DrawingApi, elements: Elements): void {
  const selectedElementIds = Object.fromEntries(idsOf(elements).map((id) => [id, true as const]));
  api.updateScene({ appState: { selectedElementIds } });
}

function idsOf(elements: Elements): string[] {
  return elements.map(({ id }) => id);
}

/** The one in which it stands: as a part of another one it would be cut off. */
export function findFrameId(api: DrawingApi, box: Point & Size): string | undefined {
  return api.getSceneElements().findLast((element) => element.type === 'frame' && holdsMiddleOf(element, box))
    ?.id;
}

function makeFrames({ component, api }: PictureBoard, boxes: readonly (Box & Partial<Content>)[]): Elements {
  const elements = boxes.map((box) => ({
    ...box,
    id: generateElementId(),
    type: 'image',
    strokeColor: 'transparent',
    frameId: findFrameId(api, box),
  }));
  return component.restoreElements(forComponent({ elements }).elements, null);
}

function addElements(api: DrawingApi, elements: Elements, captureUpdate?: 'NEVER' | 'IMMEDIATELY'): void {
  api.updateScene({ elements: [...api.getSceneElementsIncludingDeleted(), ...elements], captureUpdate });
}

async function fillFrame(
  { component, api, store }: PictureBoard,
  frame: OrderedExcalidrawElement | undefined,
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
