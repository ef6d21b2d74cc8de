/** An empty text leaves the clipboard as it is. Rejects when the system refuses. */
export async function copyText(text: string): Promise<void> {
  if (text) await navigator.clipboard?.writeText(text);
}

export function logClipboardFailure(error: unknown): void {
  console.error('[WYSIWYGEditor] 剪贴板操作失败:', error);
}
