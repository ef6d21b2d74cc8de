import type { DesktopWindow } from '../../shell';

/** Who looks for a rare word that long sees the new window first. */
const LONGEST_WAIT_MS = 5000;

/**
 * The user may be typing here for a window that is about to take the keyboard. That would part the word that an input method is
 * making, and leave its first letters as they are.
 */
export async function letFinishWord(window: DesktopWindow | undefined): Promise<void> {
  await window?.callPage('__finishEarlyWord', undefined, LONGEST_WAIT_MS).catch(() => {}); // few pages have one
}
