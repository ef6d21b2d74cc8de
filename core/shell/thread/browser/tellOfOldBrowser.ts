import type { DebuggingPipe } from './DebuggingPipe';

/** Chromium's version, which Chrome and Edge share. The README names it too. */
const OLDEST_TRIED = 150;

let isTold = false;

/** One line for the terminal and the log. The program goes on: mostly it works all the same. */
export async function tellOfOldBrowser(browser: Pick<DebuggingPipe, 'send'>): Promise<void> {
  // The product has another name in Edge, and a count of its own in some others.
  const { userAgent } = await browser.send<{ userAgent: string }>('Browser.getVersion');
  const version = Number(/Chrome\/(\d+)/.exec(userAgent)?.[1]);
  if (isTold || !(version < OLDEST_TRIED)) return;
  isTold = true;
  console.warn(
    `The browser that shows the windows has version ${version}. Zezar was tried with ${OLDEST_TRIED} and newer, so update the browser if something looks wrong.`,
  );
}
