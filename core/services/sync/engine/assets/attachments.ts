import { errorMessage } from '../../../../../common/errorMessage';
import type { Pass } from '../Pass';
import { fetchNamedFile, findFileToSend, hasLocalCopy, sendFile } from './files';
import { type AssetText, extractAttachmentReferences } from './references';

/** Sent every time: the user may have edited the file in another program. */
export async function uploadNoteAttachments(pass: Pass, text: AssetText): Promise<void> {
  for (const asset of extractAttachmentReferences(text.content, text.note_type)) {
    try {
      const file = await findFileToSend(pass, asset, '附件', text);
      if (!file) continue;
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
