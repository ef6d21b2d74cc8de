import { readFile } from 'node:fs/promises';
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import { toAppAddress } from '../../../../common/addresses';
import type { AppResponse } from '../../types/addresses';
import type { ThemeSource } from '../../types/system';
import type { Door } from '../door/Door';
import { readTarget } from '../http/readTarget';
import type { ServedWindow } from '../ServedWindow';
import type { PageSource } from './PageSource';
import { addPolicy, type ProgramAddresses } from './ProgramAddresses';
import { completePage } from './pageDocument';

/** Without `allow-popups` the browser opens no further windows; `allow-modals` is needed to refuse closing. */
const PAGE_SANDBOX =
  'sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-pointer-lock';

/** Whoever is refused keeps no connection: enough of them would leave no descriptor for the database. */
const FORBIDDEN: AppResponse = { status: 403, headers: { connection: 'close' } };

interface Served {
  readonly door: Door;
  readonly windows: ReadonlyMap<number, ServedWindow>;
  readonly pages: PageSource;
  readonly addresses: ProgramAddresses;
  readonly bridgeScript: string;
  readonly getThemeSource: () => ThemeSource;
}

/** What is answered to whom. */
export class PageRoutes {
  constructor(private readonly served: Served) {}

  async answer(request: IncomingMessage): Promise<AppResponse> {
    const { door, windows, addresses } = this.served;
    const { method, headers } = request;
    // Parsed first: a path that climbs out of an open folder is judged by where it arrives.
    const { pathname, search } = readTarget(request);

    if (pathname.startsWith('/enter/')) return this.admitVisitor(pathname.slice('/enter/'.length), headers);
    const isForFrames = pathname.startsWith('/app/widget-runtime/');
    const isOpen = isForFrames ? door.isOpenForFrames(headers) : door.isOpenFor(headers);
    if (!isOpen) return FORBIDDEN;
    if (method !== 'GET' && method !== 'HEAD') return { ...FORBIDDEN, status: 405 };

    const appAddress = toAppAddress(pathname + search);
    if (appAddress) return addresses.answer({ url: appAddress, headers: withoutCookie(headers) });
    const window = [...windows.values()].find(({ path }) => path === pathname);
    if (window) return this.showPage(window, pathname + search, headers);
    if (pathname === '/bridge.js') return this.answerBridge();
    return this.answerFile(pathname + search, headers);
  }

  private async showPage(
    window: ServedWindow,
    address: string,
    headers: IncomingHttpHeaders,
  ): Promise<AppResponse> {
    // A script in a page could fetch the page again for the ticket in it, and speak to the core past the bridge.
    if ((headers['sec-fetch-dest'] ?? 'document') !== 'document') return FORBIDDEN;
    const file = await this.answerFile(address, headers, `/${window.admission.page}.html`);
    if (file.status !== 200) return file;
    const { admission, tickets } = window;
    const body = completePage(file.body.toString(), {
      ...admission,
      ticket: tickets.issue(),
      themeSource: this.served.getThemeSource(),
    });
    return addPolicy(
      { ...file, headers: { ...file.headers, 'cache-control': 'no-store' }, body },
      PAGE_SANDBOX,
    );
  }

  private async answerFile(address: string, { accept }: IncomingHttpHeaders, file = address) {
    const { pages, addresses } = this.served;
    const answer = await pages.fetch(file, accept);
    return { ...answer, headers: addresses.changeHeaders(pages.origin + address, answer.headers) };
  }

  private async answerBridge(): Promise<AppResponse> {
    const headers = { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-cache' };
    return { status: 200, headers, body: await readFile(this.served.bridgeScript) };
  }

  /** Opens the door for another browser and shows it the window's page. */
  private admitVisitor(invitation: string, headers: IncomingHttpHeaders): AppResponse {
    const { door, windows } = this.served;
    if (!door.isVisitorHost(headers)) return FORBIDDEN;
    const window = [...windows.values()].find(({ invitations }) => invitations.take(invitation));
    if (!window) return FORBIDDEN;
    return { status: 303, headers: { location: window.address, 'set-cookie': door.makeVisitorCookie() } };
  }
}

function withoutCookie({ cookie: _, ...headers }: IncomingHttpHeaders): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, String(value)]));
}
