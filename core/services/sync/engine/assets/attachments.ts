import { errorMessage } from '../../../../../common/errorMessage';
import { isAsAttached } from '../../../attachments/storeAttachment';
import type { Pass } from '../Pass';
import { fetchNamedFile, findFileToSend, hasLocalCopy, isOnServer, sendFile } from './files';
import { type AssetText, extractAttachmentReferences } from './references';

/**
 * Sent every time: the user may have edited the file in another program. One that is as it was attached never takes
 * the place of the server's, which may have been edited on another device.
 */
export async function uploadNoteAttachments(pass: Pass, text: AssetText): Promise<void> {
  for (const asset of extractAttachmentReferences(text.content, text.note_type)) {
    try {
      const file = await findFileToSend(pass, asset, '附件', text);
      if (!file || ((await isAsAttached(file)) && (await isOnServer(pass, asset)))) continue;
      await sendFile(pass, asset, file);
      pass.log.info(`[Upload Attachments] 附件上传成功: ${asset}`);
    } catch (error) {
      pass.log.info(`[Upload Attachments] 附件上传失败: ${asset}, ${errorMessage(error)}`);
      throw error;
    }
  }
}

/** For the same reason a file of this device is never replaced. */
export async function downloadNoteAttachments(pass: Pass, text: AssetText): Promise<void> {
  for (const asset of extractAttachmentReferences(text.content, text.note_type)) {
    try {
      if (hasLocalCopy(pass, asset)) continue;
      if (!(await fetchNamedFile(pass, asset, text))) throw new Error(`附件下载为空：${asset}`);
      pass.log.info(`[Download Attachments] 附件下载成功: ${asset}`);
    } catch (error) {
      pass.log.info(`[Download Attachments] 附件下载失败: ${asset}, ${errorMessage(error)}`);
      throw error;
    }
  }
}
