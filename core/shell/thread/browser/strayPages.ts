import { isOwnAddress } from '../../../../common/addresses';
import type { TargetInfo } from './PageTargets';
import type { ProtocolSession } from './ProtocolSession';

interface PausedRequest {
  readonly requestId: string;
  readonly request: { readonly url: string };
}

/** Addresses that carry their content, and so need no request. */
const SELF_MADE = /^(blob|data):/;
const WEB = /^https?:/;

/**
 * A middle click on a link opens a tab past any sandbox and any policy, and a widget can hide its links from the script
 * that guards its frame. So the browser fetches no document but the program's, and a page that wants another is closed.
 */
export async function refuseStrayPages(
  browser: ProtocolSession,
  isWindow: (targetId: string) => boolean,
): Promise<void> {
  const isForeign = (address: string) => WEB.test(address) && !isOwnAddress(address);

  browser.on<PausedRequest>('Fetch.requestPaused', ({ requestId, request }) => {
    if (isForeign(request.url)) send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else send('Fetch.continueRequest', { requestId });
  });
  const closeIfStray = ({ targetInfo: { targetId, url } }: { targetInfo: TargetInfo }) => {
    if ((isForeign(url) || SELF_MADE.test(url)) && !isWindow(targetId))
      send('Target.closeTarget', { targetId });
  };
  browser.on('Target.targetCreated', closeIfStray);
  browser.on('Target.targetInfoChanged', closeIfStray);
  await browser.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] });

  /** Request or page may have gone meanwhile, which is just as well. */
  function send(method: string, params: object): void {
    browser.send(method, params).catch(() => {});
  }
}
