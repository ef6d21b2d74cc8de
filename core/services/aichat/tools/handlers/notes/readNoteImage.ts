import { statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { getUserDataPath } from '../../../../../utils/files/userDataPath';
import { textOf } from '../../../../../utils/givenValues';
import { toDataUrl } from '../../../../images/imageTypes';
import type { Tool } from '../../types';

const MAX_BYTES = 6 * 1024 * 1024;
/** What models can look at. */
const EXTENSIONS = ['.png', '.jpg', '.jpeg', '.gif', '.webp', '.bmp'];

/** The picture goes to the provider, so the path reaches nothing but what lies directly in the two picture folders. */
export const readNoteImage: Tool = async (args) => {
  const reference = textOf(args.path).trim();
  const [, folder, name] = /^(?:app:\/\/)?(?:\.?\/)?(images|attachments)\/(.+)$/.exec(reference) ?? [];
  if (!folder || !name) return { error: '非法的图片路径' };
  if (['..', '/', '\\', '\0'].some((sign) => name.includes(sign))) return { error: '非法的图片文件名' };
  if (!EXTENSIONS.includes(path.extname(name).toLowerCase())) return { error: '非图片类型' };

  const file = path.join(getUserDataPath(), folder, name);
  const stats = statSync(file, { throwIfNoEntry: false });
  if (!stats?.isFile()) return { error: '图片不存在' };
  if (stats.size > MAX_BYTES) return { error: '图片过大（>6MB）' };
  return { delivered_image: toDataUrl(name, await readFile(file)), path: reference };
};
