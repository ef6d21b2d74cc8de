import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { readBytes } from '../../utils/media/readBytes';
import { imageMarkdown } from './imageMarkdown';
import { isImageFile } from './storeEach';

/** Answers how a note shows it. */
export async function storeFile(file: File): Promise<string> {
  const bytes = await readBytes(file);
  // Pictures of other kinds can't be shown, but the programs of the system may open them.
  if (isImageFile(file) && imageAPI.isSupportedImageType(file.name)) {
    return imageMarkdown(file.name, await imageAPI.saveFromBuffer(bytes, file.name));
  }
  const answer = await requireBridge().attachments.saveFromBuffer(bytes, file.name);
  if (!answer.success || !answer.data) throw new Error(answer.success ? '' : answer.error);
  return imageMarkdown(answer.data.displayName || file.name, answer.data.relativePath);
}
