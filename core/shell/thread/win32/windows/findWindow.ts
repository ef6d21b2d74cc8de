import { setTimeout as sleep } from 'node:timers/promises';
import type { ProtocolSession } from '../../browser/ProtocolSession';
import type { Handle, WindowCalls } from './windowCalls';

const INTERVAL_MS = 30;
/** The browser has opened the window already; only its title may be late. */
const PATIENCE_MS = 5000;

/**
 * Finds the window around a page. Several of the same title may open at once, so the page has the window's token for its
 * title until then. Nothing when no window shows it.
 */
export async function findWindow(
  calls: Pick<WindowCalls, 'listWindows' | 'getTitle'>,
  processId: number,
  session: ProtocolSession,
  token: string,
): Promise<Handle | undefined> {
  const end = Date.now() + (processId ? PATIENCE_MS : 0);
  let ownTitle = '';
  let found: Handle | undefined;
  while (!found && Date.now() < end) {
    // Again each time: the page may have loaded, or have given itself another title.
    const title = await exchangeTitle(session, token);
    if (title !== token) ownTitle = title;
    await sleep(INTERVAL_MS);
    const marked = calls.listWindows(processId).filter((window) => calls.getTitle(window).includes(token));
    if (marked.length === 1) [found] = marked;
  }
  void exchangeTitle(session, ownTitle, token);
  return found;
}

/** Answers the title that the page had. */
async function exchangeTitle(session: ProtocolSession, title: string, expected?: string): Promise<string> {
  const condition = expected === undefined ? 'title' : JSON.stringify(expected);
  // Given to a page that has only begun to load, the token stands before the page's own title, and hides it.
  const change = title
    ? `document.title = ${JSON.stringify(title)}`
    : `document.querySelector('title')?.remove()`;
  const expression = `(() => {
    const { title } = document;
    if (${condition} === title) ${change};
    return title;
  })()`;
  const answer = await session
    .send<{ result: { value?: string } }>('Runtime.evaluate', { expression, returnByValue: true })
    .catch(() => undefined); // the page is just loading
  return answer?.result.value ?? title;
}
