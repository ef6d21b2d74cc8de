/*
 * Finds the page for an address below `FOLDER` among the files of `baseDir`, and answers undefined
 * for whatever it cannot read or does not accept.
 */
import { readFile, stat } from 'node:fs/promises';
import path from 'node:path';
import { realPathInside } from '../../../utils/files/realPathInside';
import { locateImage } from '../../externalFiles/localImages';
import { EXT_KIND } from '../kinds';
import { MAX_DOCUMENT_BYTES } from '../limits';
import { decodeHtml } from './charset';
import { FOLDER, type PageFinder, type PlacedPage } from './frames';

/** The pages that a browser has put into a folder beside the one that it saved. None outside of it are read. */
export function pagesIn(baseDir: string | undefined): PageFinder {
  // Shared by all calls of one finder, so the limit holds for the frames of a page together.
  let bytesLeft = MAX_DOCUMENT_BYTES;

  async function read(base: string): Promise<PlacedPage | undefined> {
    if (!base.startsWith(FOLDER)) return undefined;
    const place = baseDir && locateImage(base.slice(FOLDER.length).replace(/[?#].*/s, ''), baseDir);
    const file = place && (await realPathInside(baseDir, place));
    if (!file || EXT_KIND.get(path.extname(file).toLowerCase()) !== 'html') return undefined;
    const status = await stat(file);
    if (!status.isFile() || status.size > bytesLeft) return undefined;
    // Taken off before the file is read, so that calls which overlap cannot both count on the same
    // bytes.
    bytesLeft -= status.size;
    return { html: decodeHtml(await readFile(file)), base };
  }

  return (address) => read(address).catch(() => undefined);
}
