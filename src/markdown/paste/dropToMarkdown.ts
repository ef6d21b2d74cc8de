import { requireBridge } from '../../api/bridge';
import { imageAPI } from '../../api/images/imageAPI';
import { notifyError } from '../../ui/notify/notify';
import { readBytes } from '../../utils/media/readBytes';
import { imageMarkdown } from './imageMarkdown';
import { readText } from './readText';

/** As the browser hands it over. */
interface Dropped extends Pick<DataTransfer, 'getData'> {
  readonly files: Iterable<File>;
}

/**
 * What a drop adds to a note: its text, or else its files as soon as they are stored. A drop can be read only while its
 * event lasts, so that happens before this returns.
 */
export async function dropToMarkdown(dropped: Dropped): Promise<string> {
  const files = [...dropped.files];
  const { text } = readText(dropped, '拖拽文本转换失败，回退纯文本:');
  if (text !== '') return text;
  let markdown = '';
  for (const file of files) {
    const image = await storeFile(file);
    if (image) markdown += `${image}\n`;
  }
  return markdown;
}

/** Nothing when the file can't be stored; the user hears of it, and the others are added all the same. */
async function storeFile(file: File): Promise<string | undefined> {
  const bytes = await readBytes(file);
  // Pictures of other kinds can't be shown, but the programs of the system may open them.
  if (file.type.startsWith('image/') && imageAPI.isSupportedImageType(file.name)) {
    return imageMarkdown(file.name, await imageAPI.saveFromBuffer(bytes, file.name));
  }
  const answer = await requireBridge().attachments.saveFromBuffer(bytes, file.name);
  if (answer.success && answer.data) {
    return imageMarkdown(answer.data.displayName || file.name, answer.data.relativePath);
  }
  if (!answer.success) notifyError(`附件 ${file.name} 保存失败：${answer.error}`);
  return undefined;
}
