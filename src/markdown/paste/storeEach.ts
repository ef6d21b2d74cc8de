import { errorMessage } from '../../../common/errorMessage';
import { notifyError } from '../../ui/notify/notify';

/**
 * Stores files that came together, and answers in their order. Those that can't be stored are named in one notice: a second
 * would take the place of the first.
 */
export async function storeEach<Stored>(
  files: readonly File[],
  store: (file: File) => Promise<Stored>,
): Promise<Stored[]> {
  const refusals: string[] = [];
  const tryToStore = async (file: File) => {
    try {
      return [await store(file)];
    } catch (error) {
      const label = `${isImageFile(file) ? '图片' : '附件'} ${file.name} 保存失败`;
      console.error(`${label}:`, error);
      refusals.push(`${label}：${errorMessage(error) || '未知原因'}`);
      return [];
    }
  };
  const stored = await Promise.all(files.map(tryToStore));
  if (refusals.length > 0) notifyError(refusals.join('；'));
  return stored.flat();
}

export function isImageFile({ type }: Pick<File, 'type'>): boolean {
  return type.startsWith('image/');
}
