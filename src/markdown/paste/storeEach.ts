import { errorMessage } from '../../../common/errorMessage';
import { notifyError } from '../../ui/notify/notify';

/**
 * Stores files that came together, and answers in their order. Those that can't be stored are named in one notice: a second
 * would take the place of the first.
 */
export async function storeEach<Named extends Pick<File, 'name' | 'type'>, Stored>(
  files: readonly Named[],
  store: (file: Named) => Promise<Stored>,
): Promise<Stored[]> {
  const refusals: string[] = [];
  const tryToStore = async (file: Named) => {
    try {
      return [await store(file)];
    } catch (error) {
      const label = `${isImageFile(file) ? '图片' : '附件'} ${file.name} 保存失败`;
      console.error(`${label}:`, error);
      refusals.push(`${label}：${tellReason(error)}`);
      return [];
    }
  };
  const stored = await Promise.all(files.map(tryToStore));
  if (refusals.length > 0) notifyError(refusals.join('；'));
  return stored.flat();
}

/** The browser's own reason is in English. */
function tellReason(error: unknown): string {
  if (error instanceof DOMException) return '无法读取，它可能是文件夹，或者已被移走';
  return errorMessage(error) || '未知原因';
}

export function isImageFile({ type }: Pick<File, 'type'>): boolean {
  return type.startsWith('image/');
}
