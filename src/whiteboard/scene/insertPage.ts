import { holdsOnlyFiles } from '../../markdown/paste/copiedFiles';
import { readHtml } from '../../markdown/paste/html/readHtml';
import type { Point } from '../../utils/diagrams/elements/types';
import { pause } from '../../utils/time/pause';
import type { DrawingApi } from './componentScene';
import { findFrameId, insertNamedPictures, insertPictures, type PictureBoard } from './insertPictures';
import { pasteText } from './pasteText';

const LONGEST_MS = 2000;

interface Clipboard {
  readonly html: string;
  readonly plain: string;
  readonly pictures: readonly File[];
}

/** It can be read only while its event lasts. */
export function readClipboard(data: DataTransfer): Clipboard {
  return {
    html: readHtml(data),
    plain: holdsOnlyFiles(data) ? '' : data.getData('text/plain'),
    pictures: [...data.files].filter(({ type }) => type.startsWith('image/')),
  };
}

let reader: typeof import('./pastedPage') | undefined;

/**
 * It is large, so it comes after the board. A paste can't wait for it: the component refuses the words once the user writes or
 * has gone elsewhere.
 */
export async function loadReader(): Promise<NonNullable<typeof reader>> {
  reader ??= await import('./pastedPage');
  return reader;
}

/** For a part of a web page or a note. The words come at once, whatever becomes of the pictures. */
export async function insertPage(board: PictureBoard, clipboard: Clipboard, place: Point): Promise<void> {
  const { readPage } = reader ?? (await loadReader());
  const page = readPage(clipboard);
  // Of a single picture browsers give the file, too.
  if (page.words === '' && clipboard.pictures.length > 0)
    return insertPictures(board, clipboard.pictures, place);
  const words = page.words === '' ? [] : await placeWords(board, page.words, place);
  await insertNamedPictures(board, page.pictures, place, words);
}

/** Answers what the component makes of them, once its history knows that. Nothing where it refuses them. */
async function placeWords(board: PictureBoard, words: string, place: Point) {
  const { api } = board;
  const known = new Set(api.getSceneElements().map(({ id }) => id));
  const findNew = () => api.getSceneElements().filter(({ id }) => !known.has(id));
  const isPlaced = new Promise<void>((resolve) => {
    const stop = api.onChange(() => {
      if (findNew().length === 0) return;
      stop();
      resolve();
    });
  });
  pasteText(words, place);
  await Promise.race([isPlaced, pause(LONGEST_MS)]);
  const placed = findNew();
  const lines = words.split('\n').filter((line) => line.trim() !== '');
  // Otherwise it has taken them for shapes.
  if (placed.length === lines.length && placed.every(({ type }) => type === 'text')) setApart(board, placed);
  return findNew();
}

/** The component puts their middles where their tops belong, so that a long one covers its neighbours. The step is the same. */
function setApart({ component, api }: PictureBoard, texts: ReturnType<DrawingApi['getSceneElements']>): void {
  const places = new Map(
    texts.map((text) => [text.id, { ...text, y: text.y + (text.height - (texts[0]?.height ?? 0)) / 2 }]),
  );
  const elements = api.getSceneElementsIncludingDeleted().map((element) => {
    const place = places.get(element.id);
    if (!place) return element;
    return component.newElementWith(element, { y: place.y, frameId: findFrameId(api, place) ?? null });
  });
  api.updateScene({ elements, captureUpdate: component.CaptureUpdateAction.NEVER });
}
