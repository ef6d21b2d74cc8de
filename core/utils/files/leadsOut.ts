import { isInside } from './isInside';
import { realPathInside } from './realPathInside';

/** Whether a link in a folder leads out of it. Whoever made the folder could have any file of this computer read. */
export async function leadsOut(folder: string, file: string): Promise<boolean> {
  return isInside(folder, file) && !(await realPathInside(folder, file));
}
