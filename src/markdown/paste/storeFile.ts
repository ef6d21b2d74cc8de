import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob, isShownPicture } from '../../api/images/imageFileFromBlob';
import { readBytes } from '../../utils/media/readBytes';
import { imageMarkdown } from './imageMarkdown';

/** Answers how a note shows it. */
export async function storeFile(file: File): Promise<string> {
  const bytes = await readBytes(file);
  if (isShownPicture(file)) {
    return imageMarkdown(file.name, await imageAPI.saveFromBuffer(bytes, imageFileFromBlob(file)));
  }
  const answer = await requireBridge().attachments.saveFromBuffer(bytes, file.name);
  if (!answer.success || !answer.data) throw new Error(answer.success ? '' : answer.error);
  return imageMarkdown(answer.data.displayName || file.name, answer.data.relativePath);
}
