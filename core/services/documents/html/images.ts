import { readFile, realpath, stat } from 'node:fs/promises';
import { MISSING_PICTURE } from '../../../../common/html/media';
import { leadsOut } from '../../../utils/files/leadsOut';
import { realPathInside } from '../../../utils/files/realPathInside';
import { locateImage } from '../../externalFiles/localImages';
import { recognisePicture } from '../../images/imageTypes';
import { type ImageBudget, mimeOfName } from '../textUtils';

type Address = string | null | undefined;

/** The address that an image gets in the Markdown; nothing when the source is unknown. */
export type ImageResolver = (source: string) => Address | Promise<Address>;

/** What a note can show as it is. */
export function isReadyImage(source: string): boolean {
  return /^(https?:|data:image\/)/i.test(source) && source !== MISSING_PICTURE;
}

/** Null for an image that is left out. Without a folder, the page did not come from the disk and gets nothing of it. */
export async function localImage(
  source: string,
  baseDir: string | undefined,
  budget: ImageBudget,
): Promise<string | null> {
  const file = baseDir && locateImage(source.replace(/[?#].*/s, ''), baseDir);
  if (!file) return null;
  try {
    const mime = mimeOfName(await realpath(file));
    // A name that says nothing can be that of anything on the disk.
    const isForeign = mime ? await leadsOut(baseDir, file) : !(await realPathInside(baseDir, file));
    const status = await stat(file);
    if (isForeign || !status.isFile() || !budget.admits(status.size)) return null;
    const bytes = await readFile(file);
    // Where an address had no extension, the browser gives none to the file.
    return budget.dataUrl(bytes, mime ?? mimeOfName(recognisePicture(bytes) ?? ''));
  } catch {
    return null; // The page is worth reading without it.
  }
}
