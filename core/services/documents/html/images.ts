import { readFile, realpath, stat } from 'node:fs/promises';
import { leadsOut } from '../../../utils/files/leadsOut';
import { MISSING_PICTURE } from '../../clipper/page/showMedia';
import { locateImage } from '../../externalFiles/localImages';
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
  if (isReadyImage(source)) return source;
  const file = baseDir && locateImage(source.replace(/[?#].*/s, ''), baseDir);
  if (!file || !mimeOfName(file)) return null;
  try {
    const mime = mimeOfName(await realpath(file));
    if (!mime || (await leadsOut(baseDir, file))) return null;
    const status = await stat(file);
    return status.isFile() && budget.admits(status.size) ? budget.dataUrl(await readFile(file), mime) : null;
  } catch {
    return null; // The page is worth reading without it.
  }
}
