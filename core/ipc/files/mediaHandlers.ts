/*
 * Answers what pages ask about the pictures and recordings of notes: storing, picking, finding,
 * downloading and deleting them. Pictures go to the image service, pieces of a running recording
 * go to the recording copies, and whole recordings are written straight into the "audio" folder of
 * the user data. The work of a handler runs inside one of the attempt helpers, service lookup
 * included, so a missing service or a refused name becomes the answer to that one request. Saved
 * recordings get a relative address, which "audio:resolve-source" later turns into one that a page
 * can play.
 */
import path from 'node:path';
import type { PickedImage } from '../../../common/types/notes/attachment';
import { attempt, attemptData, attemptDownload } from '../../services/attempt';
import { downloadPicture } from '../../services/clipper/downloadPicture';
import type { ImageService } from '../../services/images/ImageService';
import { IMAGE_EXTENSIONS, toDataUrl, withUsualName } from '../../services/images/imageTypes';
import { readOfficePicture } from '../../services/images/officePicture';
import type { RecordingCopies } from '../../services/recordings/RecordingCopies';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell, type OpenDialogOptions } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { isFile } from '../../utils/files/filePaths';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { validateString } from '../../utils/ipcValidator';
import { requireService } from '../failures';
import { readBytes } from './readBytes';

/**
 * "openFile" without multiple selection yields one path at most. The second filter lets a user
 * choose a file of another type, so selectImage checks the type again.
 */
const IMAGE_DIALOG: OpenDialogOptions = {
  title: '选择图片',
  properties: ['openFile'],
  filters: [
    { name: '图片文件', extensions: ['jpg', 'jpeg', 'png', 'gif', 'bmp', 'webp', 'svg', 'jfif'] },
    { name: '所有文件', extensions: ['*'] },
  ],
};

type Services = Pick<ServiceTable, 'imageService' | 'recordingCopies'>;

/** The pictures and the recordings of notes. */
export function registerMediaHandlers(services: Services): void {
  // Hands over a lookup, not the service, so registration also works while the table is still
  // empty.
  registerImages(() => requireService(services.imageService));
  registerAudio(() => requireService(services.recordingCopies));
}

function registerImages(images: () => ImageService): void {
  const { channels } = getShell();

  channels.handle('image:save-from-buffer', (_sender, bytes, fileName) =>
    attemptData('保存图片', () => images().saveImage(readBytes(bytes), fileName)),
  );
  channels.handle('image:save-from-path', (_sender, sourcePath, originalName) =>
    attemptData('从路径保存图片', () => {
      // Or a page could have any file copied to where it can read it.
      if (!isImage(withUsualName(sourcePath))) throw new Error('不支持的图片格式');
      return images().saveImageFromPath(sourcePath, originalName);
    }),
  );
  channels.handle('image:save-from-office', (_sender, address) =>
    attemptData('保存 Office 图片', async () => {
      // The extension comes from reading the picture, not from the page. It must bring its own
      // dot, since the name is built as "picture" plus ".png".
      const { bytes, extension } = await readOfficePicture(validateString(address, '图片地址'));
      return images().saveImage(bytes, `picture${extension}`);
    }),
  );
  channels.handle('image:select-file', () => attemptData('选择图片', () => selectImage(images())));
  channels.handle('image:get-path', (_sender, relativePath) =>
    attempt('获取图片路径', async () => {
      // Uses attempt because this callback builds the whole envelope itself and can answer a
      // failure without throwing.
      const imagePath = images().getImagePath(relativePath);
      // Pages ask in order to learn whether it is there, so its absence is nothing for the log.
      if (!(await isFile(imagePath))) return { success: false, error: '图片文件不存在' };
      return { success: true, data: imagePath };
    }),
  );
  channels.handle('image:get-base64', (_sender, relativePath) =>
    attemptData('获取图片base64', () => images().getBase64(relativePath)),
  );
  channels.handle('image:download', (_sender, address) =>
    attemptDownload('下载图片', async () => {
      const { bytes, extension } = await downloadPicture(validateString(address, '图片地址'));
      // The picture goes back inside the answer as a data URL; nothing is saved through the image
      // service here.
      return { success: true, data: toDataUrl(`picture${extension}`, bytes) };
    }),
  );
  channels.handle('image:delete', (_sender, relativePath) =>
    attemptData('删除图片', () => images().deleteImage(relativePath)),
  );
}

async function selectImage(images: ImageService): Promise<PickedImage> {
  const { canceled, filePaths } = await getShell().dialogs.showOpenDialog(IMAGE_DIALOG);
  const [picked] = filePaths;
  // Cancelling is thrown like an error, and the caller's attemptData turns it into the answer.
  if (canceled || !picked) throw new Error('用户取消选择');
  const fileName = withUsualName(path.basename(picked));
  if (!images.isSupportedImageType(fileName)) throw new Error('不支持的图片格式');
  return { imagePath: await images.saveImageFromPath(picked, fileName), fileName };
}

function isImage(fileName: string): boolean {
  // The comparison needs the dot and lower case: "Photo.PNG" is looked up as ".png".
  return IMAGE_EXTENSIONS.includes(path.extname(fileName).toLowerCase());
}

function registerAudio(copies: () => RecordingCopies): void {
  const { channels } = getShell();

  channels.handle('audio:save-from-buffer', (_sender, bytes, fileName) =>
    attemptData('保存音频', async () => {
      const name = readRecordingName(validateString(fileName, 'fileName'));
      await writeFileAtomic(path.join(getUserDataPath(), 'audio', name), readBytes(bytes));
      // Written with a forward slash on every platform, the form that AUDIO_FOLDERS recognises
      // when the page sends it back.
      return `audio/${name}`;
    }),
  );
  channels.handle('audio:keep-piece', (_sender, fileName, position, piece) =>
    attemptData('保存录音片段', async () => {
      // Refuses fractions, NaN, numeric strings and negative positions before the copies are
      // touched; 0 is the first valid position.
      if (!Number.isSafeInteger(position) || position < 0) throw new Error('录音片段的位置无效');
      const name = readRecordingName(validateString(fileName, 'fileName'));
      await copies().write(name, position, readBytes(piece));
    }),
  );
  channels.handle('audio:drop-pieces', (_sender, fileName) =>
    attemptData('清理录音片段', () =>
      copies().remove(readRecordingName(validateString(fileName, 'fileName'))),
    ),
  );
  channels.handle('audio:resolve-source', (_sender, source) =>
    attemptData('解析音频路径', () => resolveAudio(validateString(source, '音频路径'))),
  );
}

/** Of a path only the last part counts, and none may lead upwards. */
function readRecordingName(fileName: string): string {
  // Splits at both kinds of slash whatever the platform: "x\y/a.webm" gives "a.webm", and "a/"
  // gives an empty name, which is refused below.
  const name = fileName.split(/[\\/]/).at(-1) ?? '';
  // Two dots count only when there was a folder part: "../a.webm" is refused, while "take..2.webm"
  // equals its own last part and passes.
  const leadsUpwards = name !== fileName && fileName.includes('..');
  if (leadsUpwards || ['', '.', '..'].includes(name)) throw new Error('文件名不合法');
  return name;
}

/**
 * The slash belongs to the pattern, so "audiobook/a.webm" does not pass for the audio folder.
 */
const AUDIO_FOLDERS = /^(?:audio|attachments)[\\/]/;

async function resolveAudio(source: string): Promise<string> {
  if (/^(https?:|file:|data:audio)/i.test(source)) return source;

  // In this order: an escape can hide a way out of the folder.
  const decoded = decodeURIComponent(source.replace(/^app:\/\//, '').replace(/^\/+/, ''));
  // Recordings that came as files are attachments.
  const inFolder = AUDIO_FOLDERS.test(decoded) ? decoded : `audio/${path.basename(decoded)}`;
  // The folder is tested again after normalising, because "audio/../notes.db" passes the first
  // test and only now shows itself as "notes.db".
  const relativePath = path.normalize(inFolder);
  if (!AUDIO_FOLDERS.test(relativePath)) throw new Error('音频路径不合法');

  if (!(await isFile(path.join(getUserDataPath(), relativePath)))) throw new Error('录音文件不存在');
  // On Windows normalising leaves backslashes, which an address must not have.
  const address = relativePath.replaceAll(path.sep, '/');
  // These would end the path of an address, or begin an escape.
  return `app://${address.replace(/[%?#]/g, encodeURIComponent)}`;
}
