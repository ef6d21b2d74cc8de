import type { Point } from '../../utils/diagrams/elements/types';
import { pause } from '../../utils/time/pause';
import { insertNamedPictures, insertPictures, type PictureBoard } from './insertPictures';
import { pasteText } from './pasteText';

interface Clipboard {
  readonly html: string;
  readonly plain: string;
  readonly pictures: readonly File[];
}

/** It can be read only while its event lasts. */
export function readClipboard(data: DataTransfer): Clipboard {
  return {
    html: data.getData('text/html'),
    plain: data.getData('text/plain'),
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
  const known = new Set(board.api.getSceneElements().map(({ id }) => id));
  if (page.words !== '') pasteText(page.words, place);
  await pause(0); // The component has placed the words by then.
  const words = board.api.getSceneElements().filter(({ id }) => !known.has(id));
  await insertNamedPictures(board, page.pictures, place, words);
}
