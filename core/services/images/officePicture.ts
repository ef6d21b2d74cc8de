import { homedir, tmpdir } from 'node:os';
import path from 'node:path';
import { readPlainFile } from '../../utils/files/readPlainFile';
import { realPathInside } from '../../utils/files/realPathInside';
import { recognisePicture } from './imageTypes';

/** Where Office programs put the pictures of what was copied, somewhere below the folder for temporary files. */
const CLIP_FOLDER = /^(?:mso(?:html)?clip\d*|msohtml\d*|ksohtml\w*|lu\w+\.tmp)$/i;
const MAC_FOLDER = 'Library/Group Containers/UBF8T346G9.Office/TemporaryItems';

interface OfficePicture {
  readonly bytes: Buffer;
  /** With its dot. */
  readonly extension: string;
}

/**
 * Reads a picture that copied markup only names by its address on this computer. Any web page can write such markup, so nothing
 * is touched but what an Office program has put there to be pasted.
 */
export async function readOfficePicture(
  address: string,
  folders: readonly string[] = [tmpdir(), path.join(homedir(), MAC_FOLDER)],
): Promise<OfficePicture> {
  const named = toLocalPath(address);
  for (const folder of named ? folders : []) {
    // Asking for a file on another computer would already sign the user in there.
    if (path.parse(folder).root.toLowerCase() !== path.parse(named).root.toLowerCase()) continue;
    const file = await realPathInside(folder, named);
    if (
      !file
        ?.split(path.sep)
        .slice(0, -1)
        .some((part) => CLIP_FOLDER.test(part))
    )
      continue;
    const bytes = await readPlainFile(file);
    const extension = recognisePicture(bytes);
    if (extension) return { bytes, extension };
  }
  throw new Error('图片文件不存在');
}

/** "" for another computer's. Some programs write backslashes, or a fourth slash. */
function toLocalPath(address: string): string {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (url?.protocol !== 'file:' || url.hostname !== '') return '';
  let way: string;
  try {
    way = decodeURIComponent(url.pathname).replace(/^\/+/, '/');
  } catch {
    return '';
  }
  return /^\/[a-z]:\//i.test(way) ? path.normalize(way.slice(1)) : path.normalize(way);
}
