import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import path from 'node:path';
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import type { SettingsService } from '../settings/SettingsService';
import { checkAttachmentSize } from './sizeLimit';
import { storeAttachment } from './storeAttachment';

/** Keeps a copy of a file of this computer, if it is no larger than the user allows. */
export async function storeFile(
  source: string,
  displayName: string | undefined,
  settings: Pick<SettingsService, 'getSetting'> | undefined,
): Promise<StoredAttachment> {
  const status = await stat(source).catch(() => undefined);
  if (!status) throw new Error('源文件不存在');
  if (!status.isFile()) throw new Error('源不是文件');
  await checkAttachmentSize(status.size, settings);
  return storeAttachment(() => createReadStream(source), displayName || path.basename(source));
}
