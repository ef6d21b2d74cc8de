import { isOwnAddress } from '../../../../common/addresses';
import type { TargetInfo } from './PageTargets';
import type { ProtocolSession } from './ProtocolSession';

interface PausedRequest {
  readonly requestId: string;
  /** For a page's own document, the id of the page. */
  readonly frameId: string;
  readonly request: { readonly url: string };
}

/** Addresses that carry their content, and so need no request. */
const SELF_MADE = /^(blob|data):/;
const WEB = /^https?:/;

/**
 * A middle click on a link opens a tab past any sandbox and any policy, and a widget can hide its links from the script
 * that guards its frame. So the browser fetches outside documents only for the program's windows, and closes other pages.
 */
export async function refuseStrayPages(
  browser: ProtocolSession,
  isWindow: (page: TargetInfo) => boolean,
): Promise<void> {
  const isForeign = (address: string) => WEB.test(address) && !isOwnAddress(address);

  browser.on<PausedRequest>('Fetch.requestPaused', ({ requestId, frameId, request: { url } }) => {
    const isRefused = isForeign(url) && !isWindow({ targetId: frameId, url });
    if (isRefused) send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else send('Fetch.continueRequest', { requestId });
  });
  const closeIfStray = ({ targetInfo: { targetId, url } }: { targetInfo: TargetInfo }) => {
    if ((isForeign(url) || SELF_MADE.test(url)) && !isWindow({ targetId, url }))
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
