import type { DesktopWindow } from '../../shell';

/** For a page that hangs. */
const LONGEST_WAIT_MS = 5000;

/** Returns once the page has heard all that was sent to it. Only then should its window take the keyboard for that. */
export async function letHear(window: DesktopWindow): Promise<void> {
  await window.readPageValue('name', LONGEST_WAIT_MS).catch(() => {}); // it may be loading
}
