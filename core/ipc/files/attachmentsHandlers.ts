import { createReadStream } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { Readable } from 'node:stream';
import { checkAttachmentSize } from '../../services/attachments/sizeLimit';
import { storeAttachment } from '../../services/attachments/storeAttachment';
import { findStoredFile } from '../../services/attachments/storedFile';
import { storeFile } from '../../services/attachments/storeFile';
import { attemptData } from '../../services/attempt';
import { toDataUrl } from '../../services/images/imageTypes';
import type { SettingsService } from '../../services/settings/SettingsService';
import { getShell } from '../../shell';
import { validateString } from '../../utils/ipcValidator';
import { toEnvelope } from '../failures';
import { openPath } from '../openPath';
import { readBytes } from './readBytes';

const MAX_IMAGE_BYTES = 6 * 1024 * 1024;

interface Services {
  readonly settingsService?: Pick<SettingsService, 'getSetting'>;
}

/** The files that are attached to notes and messages. */
export function registerAttachmentsHandlers(services: Services): void {
  const { channels } = getShell();

  channels.handle('attachments:save-from-path', (_sender, sourcePath, displayName) =>
    attemptData('保存附件', () =>
      storeFile(validateString(sourcePath, 'sourcePath'), displayName, services.settingsService),
    ),
  );
  channels.handle('attachments:save-from-buffer', (_sender, bytes, fileName) =>
    attemptData('保存附件', async () => {
      const name = validateString(fileName, 'fileName');
      const content = readBytes(bytes);
      await checkAttachmentSize(content.length, services.settingsService);
      return storeAttachment(() => Readable.from([content]), name);
    }),
  );
  channels.handle('attachments:copy', (_sender, reference) =>
    attemptData('复制附件', async () => {
      const { path } = await findStoredFile(validateString(reference, 'reference'), ['attachments']);
      return (await storeAttachment(() => createReadStream(path), path)).relativePath;
    }),
  );
  channels.handle('attachments:open', (_sender, reference) =>
    attemptData('打开附件', async () => {
      const stored = validateString(reference, 'refPath').replace(/^app:\/\//, '');
      await openPath((await findStoredFile(stored, ['attachments', 'audio', 'images'])).path);
    }),
  );
  channels.handle('attachments:read-as-data-url', (_sender, reference) =>
    toEnvelope(() => readImage(validateString(reference, 'refPath'))),
  );
}

async function readImage(reference: string): Promise<string> {
  const stored = reference.replace(/^app:\/\//, '').replace(/^\.?\//, '');
  const file = await findStoredFile(stored, ['attachments', 'images']);
  if (file.size > MAX_IMAGE_BYTES) throw new Error('图片过大（>6MB）');
  if (!/\.(png|jpe?g|gif|webp|bmp)$/i.test(file.path)) throw new Error('非图片类型');
  return toDataUrl(file.path, await readFile(file.path));
}
