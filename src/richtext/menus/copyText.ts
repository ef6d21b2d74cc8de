import { notifyError } from '../../ui/notify/notify';

/** An empty text leaves the clipboard as it is. Rejects when the system refuses. */
export async function copyText(text: string): Promise<void> {
  if (text) await navigator.clipboard?.writeText(text);
}

/** Never rejects: the user is told of a failure. */
export function copyLink(address: string): Promise<void> {
  return copyText(address).catch(() => notifyError('复制链接失败'));
}

export function logClipboardFailure(error: unknown): void {
  console.error('[WYSIWYGEditor] 剪贴板操作失败:', error);
}
