/*
 * Stores one file and answers with the Markdown for it. Pictures that a note can show go to the
 * image store, all others to the attachments, where `storeAttachment` also serves callers that
 * write the text themselves.
 */
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { imageFileFromBlob, isShownPicture } from '../../api/images/imageFileFromBlob';
import { readBytes } from '../../utils/media/readBytes';
import { fileLabel, imageMarkdown } from './imageMarkdown';
import { cutFiles } from './ownFiles';

/** Answers how a note shows it. */
export async function storeFile(file: File): Promise<string> {
  if (isShownPicture(file)) {
    const path = await imageAPI.saveFromBuffer(await readBytes(file), imageFileFromBlob(file));
    return imageMarkdown(fileLabel(file.name), path);
  }
  const { displayName, relativePath } = await storeAttachment(file);
  return imageMarkdown(displayName, relativePath);
}

/** For a file that gets its place in a text then. */
export async function storeAttachment(file: File, name = file.name): Promise<StoredAttachment> {
  const answer = await requireBridge().attachments.saveFromBuffer(await readBytes(file), name);
  // An answer that claims success but has no path fails as well, with an empty message.
  if (!answer.success || !answer.data?.relativePath) throw new Error(answer.success ? '' : answer.error);
  const { relativePath, displayName } = answer.data;
  // Notes the new attachment as one without a place, so that its first paste is not taken for a
  // copy of a file that stands elsewhere. This comes after the check, so a refused file is never
  // noted.
  cutFiles.expect(relativePath);
  return { relativePath, displayName: fileLabel(displayName || name) };
}
