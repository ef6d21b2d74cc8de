/*
 * Carries out the clipboard and selection commands of the menus. Copying and pasting catch their
 * own failures and show them, so callers may drop the promises.
 */
import { requireData } from '../../api/requireData';
import { pasteByKeys } from '../../utils/dom/pasteByKeys';
import { showFailure } from './showFailure';

export const CONTENT_ID = 'external-file-content';

/** Answers whether it is on the clipboard. */
export async function copyText(text: string): Promise<boolean> {
  try {
    return requireData(await appBridge.externalFiles.copyText(text), '复制失败');
  } catch (error) {
    showFailure('复制失败', error);
    return false;
  }
}

export async function pasteInto(area: HTMLTextAreaElement): Promise<void> {
  try {
    await pasteByKeys(area);
  } catch (error) {
    showFailure('粘贴失败', error);
  }
}

/** The browser's own commands share one history with typing. */
export function runEditCommand(
  area: HTMLTextAreaElement,
  command: 'undo' | 'redo' | 'cut' | 'selectAll',
): void {
  // execCommand works on whatever has the focus, and the click on a menu may have taken it from
  // the area.
  area.focus();
  document.execCommand(command);
}

export function selectPreview(): void {
  const content = document.getElementById(CONTENT_ID);
  // Without a preview on the page, nothing happens.
  if (content) getSelection()?.selectAllChildren(content);
}
