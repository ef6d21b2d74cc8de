/*
 * Moves the preview picture of a whiteboard, one PNG named after the note's id, between this
 * device and the server. Single uploads compare hashes first and remember on the pass what was
 * sent; the first filling sends whatever previews exist without comparing. previewOf turns an id
 * into a path for both directions, and an id it refuses is passed over in silence. Errors end in
 * the log, so callers need not catch them.
 */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { errorMessage } from '../../../../../common/errorMessage';
import type { NoteItem } from '../../../../../common/types/sync/sync';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import type { Pass } from '../Pass';
import { inRoot } from '../remoteFolder';
import { fetchFile, localFile, tryToCreateFolder } from './files';
import { isContained } from './references';

// A whiteboard never fails for its preview picture.

export const PREVIEW_FOLDER = 'images/whiteboard-preview/';

/** `indexedHash` is what the indexes say of the server's picture: one that is the same is not sent again. */
export async function uploadPreview(pass: Pass, syncId: string, indexedHash?: string): Promise<void> {
  const { previews } = pass;
  try {
    const preview = await readPreview(pass, syncId);
    if (!preview) return;
    const hash = createHash('sha256').update(preview.bytes).digest('hex');
    // The hash of an upload remembered on the pass goes before the indexed one, which may be
    // older. With A indexed and B sent since, B is skipped, while a return to A is sent.
    if (hash === (previews.uploaded.get(syncId) ?? indexedHash)) return;
    if (!previews.hasMadeFolders) {
      // The outer folder comes first, as the second lies inside it. Failures are swallowed by
      // tryToCreateFolder, so the flag is set even then and later uploads don't ask again.
      for (const folder of ['images/', PREVIEW_FOLDER]) await tryToCreateFolder(pass, folder);
      previews.hasMadeFolders = true;
    }
    await pass.client.uploadBinary(preview.remotePath, preview.bytes);
    // Set only after the upload has succeeded; a failed one is tried again at the next call.
    previews.uploaded.set(syncId, hash);
    pass.log.info(`[WhiteboardPreview] 上传成功: ${syncId}`);
  } catch (error) {
    pass.log.info(`[WhiteboardPreview] 上传失败: ${syncId}, ${errorMessage(error)}`);
  }
}

/**
 * Unlike note pictures, a preview is fetched even if there is a local copy, since its content
 * changes under the same name.
 */
export async function downloadPreview(pass: Pass, syncId: string): Promise<void> {
  const asset = previewOf(syncId);
  try {
    if (asset && (await fetchFile(pass, asset))) pass.log.info(`[WhiteboardPreview] 下载成功: ${syncId}`);
  } catch (error) {
    pass.log.info(`[WhiteboardPreview] 下载失败: ${syncId}, ${errorMessage(error)}`);
  }
}

/** For the first filling of a folder. Answers how many were sent. */
export async function uploadAllWhiteboardPreviews(pass: Pass, notes: readonly NoteItem[]): Promise<number> {
  let uploaded = 0;
  for (const { id } of notes.filter((note) => note.note_type === 'whiteboard')) {
    try {
      const preview = await readPreview(pass, id.trim());
      if (!preview) continue;
      await pass.client.uploadBinary(preview.remotePath, preview.bytes);
      uploaded += 1;
    } catch (error) {
      // Caught inside the loop, so one failed preview neither stops the others nor counts as sent.
      pass.log.info(`[Init WhiteboardPreview] 上传失败: ${id}, ${errorMessage(error)}`);
    }
  }
  return uploaded;
}

async function readPreview(pass: Pass, syncId: string) {
  const asset = previewOf(syncId);
  if (!asset || !existsSync(localFile(pass, asset))) return null;
  return { remotePath: inRoot(pass, asset), bytes: await readFile(localFile(pass, asset)) };
}

/** The id may come from the server. */
function previewOf(syncId: string): string | null {
  // The id must be a single file name, even after decoding. "a/b" stays inside the folder but has
  // a slash, "a%2Fb" gains one when decoded, and ".." fails isContained; all three give null.
  const isPlainName = syncId !== '' && isContained(syncId) && !undoPercentEscapes(syncId).includes('/');
  return isPlainName ? `${PREVIEW_FOLDER}${syncId}.png` : null;
}
