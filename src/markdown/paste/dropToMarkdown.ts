import { type Clipboard, holdsOnlyFiles } from './copiedFiles';
import { readTextWithPictures } from './readText';
import { storeEach } from './storeEach';
import { storeFile } from './storeFile';

/**
 * What a drop adds to a note: its text, or else its files as soon as they are stored. A drop can be read only while its
 * event lasts, so that happens before this returns.
 */
export async function dropToMarkdown(dropped: Clipboard): Promise<string> {
  const files = [...dropped.files];
  const text = holdsOnlyFiles(dropped) ? '' : readTextWithPictures(dropped, '拖拽文本转换失败，回退纯文本:');
  if (await text) return text;
  const stored = await storeEach(files, storeFile);
  return stored.map((file) => `${file}\n`).join('');
}
